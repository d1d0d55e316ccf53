namespace RibbonRoom;

/// <summary>Opens the calendar automatically while the player can claim a gift or a chest.</summary>
public sealed class CalendarPopupHandler(FeatureManager features) : IAutoPopupHandler
{
    private readonly DailyCalendar _calendar = features.DailyCalendar;

    /// <summary>Tutorials on the home screen must be completed before the first gift is offered.</summary>
    private bool AreHomeTutorialsDone =>
        _calendar.CalendarSave.TotalProgress > 0 || !features.GetHandlers<IFeatureWithHomeScreenTutorial>().Exists(IsHomeTutorialDue);

    public PopupRequest? GetDuePopupRequest() =>
        _calendar is { IsAvailable: true, IsAnyRewardClaimable: true } && AreHomeTutorialsDone
            ? PopupRequest.Create<CalendarPopup>(PopupPriority.Gift, popup => popup.Initialize())
            : null;

    private static bool IsHomeTutorialDue(IFeatureWithHomeScreenTutorial feature) =>
        feature.IsActive
        && !CurrentGame.Player!.IsTutorialStepCompleted(feature.TutorialStepOnHomeScreen)
        && !Tutorials.IsStepPostponed(feature.TutorialStepOnHomeScreen);
}
