/*
 * Opens the challenge's popups, either at once through ShowNow or, for the visit that comes by
 * itself, through the queue. The factory calls are wrapped in lambdas, so a popup is built when
 * its request is carried out, not when it is made.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowDailyChallengeMain(DailyChallengeDayHandler day) =>
        ShowNow(PopupType.DailyChallenge, () => Factory.ShowDailyChallengeMainPopup(day, true));

    /// <summary>The party's one visit by itself, at home.</summary>
    public static void EnqueueDailyChallengeMain(DailyChallengeDayHandler day)
    {
        // The condition is a lambda too, so it can be asked later than the request is made: by
        // then the day may have ended, its popup may have been seen or a tutorial may be running,
        // and each of these rules the visit out.
        var request = PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(
            PopupType.DailyChallenge,
            () => Factory.ShowDailyChallengeMainPopup(day, false),
            () => day.IsActive && !day.Entity.IsPopupShown && !TutorialController.Instance.IsActiveTutorialExists(),
            PopupRequestHelper.OnlyMeta
        );
        // The location carries the day's ID and is tied to the request before it enters the queue.
        var origin = LocationHandler.Get().AddLocationSelf<DailyChallengeLocation>();
        (origin.FeatureID, request.OriginLocation) = (day.ID, origin.LocationHandler);
        Enqueue(request);
    }

    public static void ShowDailyChallengeInfo(DailyChallengeDayHandler day) =>
        ShowNow(PopupType.DailyChallengeInfo, () => Factory.Show<DailyChallengeInfoPopup>(true, popup => popup.Initialize(day)));

    /// <summary>
    /// The same popup class as the day's info, but with the week's template and initializer; the
    /// two must be changed together.
    /// </summary>
    public static void ShowDailyChallengeWeekInfo(DailyChallengeDayHandler day) =>
        ShowNow(PopupType.DailyChallengeWeekInfo, () =>
            Factory.Show<DailyChallengeInfoPopup>(true, popup => popup.InitializeWeek(day), template: "DailyChallengeWeekInfoPopup")
        );

    /// <summary>
    /// The condition asks for the day's handler, which the popup's Initialize relies on without
    /// checking.
    /// </summary>
    public static void ShowDailyChallengePickChestConceptReward(ItemController box) =>
        ShowNow(
            PopupType.DailyChallengePickChestConceptReward,
            () => Factory.Show<PickChestConceptRewardPickPopup>(true, popup => popup.Initialize(box)),
            () => Live.Features?.GetHandler<DailyChallengeDayHandler>(box.Data.FeatureID) != null
        );
}

public sealed partial class PopupFactory
{
    public void ShowDailyChallengeMainPopup(DailyChallengeDayHandler day, bool isUserClick) =>
        Show<DailyChallengeDayPopup>(isUserClick, popup => popup.Initialize(day));
}
