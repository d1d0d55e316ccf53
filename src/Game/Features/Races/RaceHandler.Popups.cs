namespace RibbonRoom;

// When the race shows itself.
public abstract partial class RaceHandler
{
    /// <summary>The player races for the next chest.</summary>
    public override RecurringRewardData? TopPrize => CurrentRewardData;

    /// <summary>After time has run out the race is shown until nothing is left to see in it; then comes the farewell.</summary>
    protected override bool HasLastShow => IsStarted && Race != null && (Extra.ShowLastMainPopup || IsChestDue || Race.HasUnseenMoves);

    /// <summary>She sees her last moves, and opens the chest of her rank, also the last one.</summary>
    public override void Claim() => ShowGenericPopup();

    public void OnMainPopupOpened()
    {
        (Extra.ShowLastMainPopup, Extra.FirstMainPopupOfSprint) = (false, false);
        if (IsActive)
            Race!.ResumeRace();
        SaveBoard();
    }

    /// <summary>The player has seen how it ended.</summary>
    public void SetLastShown() => Extra.ShowLastMainPopup = false;

    public void AnnounceNextSprint() => IsAsked = true;

    /// <summary>Between two sprints, the next one is announced wherever she is: her own win leads there.</summary>
    public override PopupRequest? GetPopup() =>
        IsActive && Race is { ShowNewRace: true }
            ? PopupRequest.For<RaceNewRacePopup>(PopupPriority.Hers, popup => popup.Initialize(this, isTutorial: false), Content.NewRacePopup) with
            {
                Screen = CurrentGame.IsHomeChosen ? ScreenType.Meta : ScreenType.Gameplay,
            }
            : base.GetPopup();
}
