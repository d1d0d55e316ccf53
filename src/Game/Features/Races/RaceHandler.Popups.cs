namespace RibbonRoom;

// Decides when the race's popups open.
public abstract partial class RaceHandler
{
    /// <summary>True if there are moves or a chest that the player has not seen.</summary>
    protected override bool HasResultToShowBeforeEndPopup =>
        CurrentRun.HasPlayerStarted && Race != null && (SavedRaceEvent.ShowLastMainPopup || CanOpenChest || Race.HasUnseenRacerMoves);

    public void OnMainPopupOpened()
    {
        SavedRaceEvent.ShowLastMainPopup = false;
        SavedRaceEvent.FirstMainPopupOfSprint = false;
        if (IsActive)
            Race!.ResumeRace();
        SavePlayerData();
    }

    public void MarkFinalResultAsSeen() => SavedRaceEvent.ShowLastMainPopup = false;

    public void RequestNextSprintPopup() => Invitation.OpenBeforeOtherFeatures();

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
