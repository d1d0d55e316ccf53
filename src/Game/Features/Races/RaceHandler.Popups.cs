namespace RibbonRoom;

// When the race shows itself.
public abstract partial class RaceHandler
{
    /// <summary>The player races for the next chest.</summary>
    public override RecurringRewardData? TopReward => CurrentRewardData;

    /// <summary>After time has run out the race is shown until nothing is left to see in it; then comes the farewell.</summary>
    protected override bool HasFinalResultToShow =>
        IsStarted && Race != null && (ExtraEntity.ShowLastMainPopup || CanOpenChest || Race.HasUnseenMoves);

    /// <summary>She sees her last moves, and opens the chest of her rank, also the last one.</summary>
    public override void ClaimReward() => OpenPopup();

    public void OnMainPopupOpened()
    {
        ExtraEntity.ShowLastMainPopup = false;
        ExtraEntity.FirstMainPopupOfSprint = false;
        if (IsActive)
            Race!.ResumeRace();
        SaveBoard();
    }

    /// <summary>The player has seen how it ended.</summary>
    public void MarkFinalResultAsSeen() => ExtraEntity.ShowLastMainPopup = false;

    public void RequestNextSprintPopup() => IsPopupRequestedByPlayer = true;

    /// <summary>Between two sprints, the next one is announced wherever she is: her own win leads there.</summary>
    public override PopupRequest? GetDuePopup()
    {
        if (!IsActive || Race is not { ShouldAnnounceNewSprint: true })
            return base.GetDuePopup();
        var request = PopupRequest.Create<RaceNextSprintPopup>(
            PopupPriority.Hers,
            popup => popup.Initialize(this, isTutorial: false),
            Content.NewRacePopup
        );
        return request with { RequiredScreen = CurrentGame.IsHomeScreenSelected ? ScreenType.Meta : ScreenType.Gameplay };
    }
}
