namespace RibbonRoom;

// Decides when the race's popups open.
public abstract partial class RaceHandler
{
    /// <summary>True if there are moves or a chest that the player has not seen.</summary>
    protected override bool HasResultToShowBeforeEndPopup =>
        HasEventStarted && Race != null && (SavedRaceEvent.ShowLastMainPopup || CanOpenChest || Race.HasUnseenRacerMoves);

    /// <summary>Opens the race's popup, which first shows the latest moves and then grants the chest.</summary>
    public override void ClaimRewards() => OpenEventPopup();

    public void OnMainPopupOpened()
    {
        SavedRaceEvent.ShowLastMainPopup = false;
        SavedRaceEvent.FirstMainPopupOfSprint = false;
        if (IsActive)
            Race!.ResumeRace();
        SavePlayerData();
    }

    public void MarkFinalResultAsSeen() => SavedRaceEvent.ShowLastMainPopup = false;

    public void RequestNextSprintPopup() => ShouldOpenNextPopupBeforeOtherFeatures = true;

    /// <summary>Returns the popup that announces the next sprint, if this is due. It may open on any screen.</summary>
    public override PopupRequest? GetDuePopupRequest()
    {
        if (!IsActive || Race is not { ShouldShowNewSprintPopup: true })
            return base.GetDuePopupRequest();
        var request = PopupRequest.Create<RaceNextSprintPopup>(
            PopupPriority.RequestedByPlayer,
            popup => popup.Initialize(this, isTutorial: false),
            Content.NewRacePopup
        );
        return request with { RequiredScreen = CurrentGame.IsHomeScreenSelected ? ScreenType.Meta : ScreenType.Gameplay };
    }
}
