#pragma once
#include "engine/base/fields.h"
#include "engine/flow/observable.h"
#include "world/center_type.h"

// What the service of live offers knows of a player.
namespace Balancy {

struct CenterInfo {
    int LastClaimedContract = 0;     // counted from 1; 0: none yet
    int LastSectorConstructing = 1;  // or built
    FIELDS(LastClaimedContract, LastSectorConstructing);
};
struct Managers {
    bool HasIdleChiefPhysician = false, HasIdleCEO = false, HasIdleLeader = false;
    bool HasFinancialAnalyst = false, HasFinancialCFO = false, HasIdleVirologist = false;
    FIELDS(HasIdleChiefPhysician, HasIdleCEO, HasIdleLeader, HasFinancialAnalyst, HasFinancialCFO, HasIdleVirologist);
};
struct Attribution {
    std::string AFStatus, MediaSource, Campaign, Channel;
    FIELDS(AFStatus, MediaSource, Campaign, Channel);
    bool operator==(const Attribution&) const = default;
};
struct GeneralInfo {
    bool HasNoAds = false;
    bool IsVaultFull = false;
    int AdsWatched = 0;
    int CurrentCenter = 0;  // 0: nothing has been filled in yet
    bool IsTutorialCompleted = false;
    int MaxCenter = 0;
    int Gems = 0;
    FIELDS(HasNoAds, IsVaultFull, AdsWatched, CurrentCenter, IsTutorialCompleted, MaxCenter, Gems);
};

// Its fields are what is stored, and the names by which conditions ask for them.
class DefaultProfile : public Object {
public:
    Balancy::Managers Managers;
    CenterInfo CenterEvent01, CenterEvent02;
    Balancy::Attribution Attribution;
    CenterInfo Center01, Center05, Center02, Center06, Center03, Center04;
    GeneralInfo Info;
    FIELDS(Managers, CenterEvent01, CenterEvent02, Attribution, Center01, Center05, Center02, Center06, Center03,
           Center04, Info);

    template <class T>
    void Set(T& property, std::type_identity_t<T> value) {
        if (property == value) return;
        property = std::move(value);
        changed.Publish();
    }
    Observable<>& Changed() { return changed; }
    double Value(std::string_view path) const;  // of "Info.MaxCenter"; a yes is 1
    CenterInfo& CenterRecord(CenterType center);

private:
    CenterInfo unlisted;  // of a hospital that no offer asks for yet
    Subject<> changed;
};

}  // namespace Balancy

// Writes what happens in the running game into its profile.
class MorlowDefaultProfileManager : public Object {
public:
    void SetProfile(Ref<Balancy::DefaultProfile> to);  // none: there is no game

private:
    template <class Message, class Call>
    void On(Call call);
    void Fill();
    void FillCenter(CenterType center);
    void FillProgress();
    Ref<Balancy::DefaultProfile> profile;
    Subscriptions subs;
};
