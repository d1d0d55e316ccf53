namespace RibbonRoom;

/// <summary>
/// Fills the safe, and ends the offer to open a full one. <see cref="PiggyBankEntity"/> contains the rules for its contents.
/// </summary>
public sealed class SafeHandler
    : FeatureHandlerBase,
        IFeatureIconHandler,
        IPopupHandler,
        IMissingGemsHandler,
        IEventReceiver<TaskEvents.TaskServed>
{
    public SafeHandler() => ID = FeatureIDs.Safe;

    public static SafeHandler? Current => CurrentGame.Features?.GetHandler<SafeHandler>();

    public static PiggyBankEntity PlayerSafe => CurrentGame.Player!.User.PiggyBankEntity;

    public static SafeData SafeData => SafeFeature.Config.Value.SafeData;

    /// <summary>The package that opens a safe of the current size.</summary>
    public static SafePackage? CurrentPackage
    {
        get
        {
            var packages = IAPController.GetPackagesConfig().GetSafePackages();
            return packages.ElementAtOrDefault(Math.Min(PlayerSafe.PiggyBankMainLevel, packages.Count - 1));
        }
    }

    /// <summary>True if the offer to open a full safe ends a day after it was first shown. Otherwise it has no end.</summary>
    public bool DoesFullSafeExpire { get; private set; }

    /// <summary>The required level only applies to players who have not seen the safe yet.</summary>
    public override bool IsActive =>
        IsInitialized
        && IAPController.CanTakePayments
        && (CurrentGame.PlayerLevel >= SafeData.NecessaryLevel || PlayerSafe.SeenPiggyBankInfoPopupBefore);

    /// <summary>
    /// True if a purchase of the safe may be pending, or if the payment store can't tell. While this is true, the offer doesn't end.
    /// </summary>
    private static bool CanPurchaseBePending =>
        IAPController.Instance is not { } store
        || !store.IsConnectedToStore()
        || (CurrentPackage is { } package && store.IsPurchaseInProgress(package.GetProductId()));

    public override void Initialize()
    {
        DoesFullSafeExpire = SafeFeature.Version.Value != 0;
        IsInitialized = SafeData is { GemRewardConsecutive.Count: > 0, MinMaxGems.Count: > 0 };
        if (!IsInitialized)
            return;
        // The safe is full, but its offer hasn't started: the popup must open to start it.
        if (DoesFullSafeExpire && !PlayerSafe.IsOfferCountdownStarted() && PlayerSafe.IsFull(SafeData))
            PlayerSafe.ShowPiggyOnStart = true;
        IsWaitingForInitializedBoard = true;
    }

    /// <summary>Skips the tutorial for a player who already knows the safe.</summary>
    public override void OnBoardInitialized()
    {
        // A new player is not set as CurrentGame.Player until the first board is built.
        if (CurrentGame.Player != null && PlayerSafe.SeenPiggyBankInfoPopupBefore && Tutorials.IsStepPending(TutorialStepId.SafeInfo))
            Tutorials.MarkStepCompleted(TutorialStepId.SafeInfo);
    }

    public override void UpdateFeature()
    {
        if (!IsActive || !DoesFullSafeExpire || !PlayerSafe.IsOfferCountdownStarted())
            return;
        if (PlayerSafe.GetRemainingOfferMs() < 1 && !CanPurchaseBePending)
            ResetSafe();
    }

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && IsActive ? "SafeIcon" : null;

    /// <summary>Returns the safe's popup when the player first meets the safe, when it can be opened, and when it is full.</summary>
    public PopupRequest? GetDuePopupRequest()
    {
        if (!IsActive)
            return null;
        var isPopupDue = !PlayerSafe.SeenPiggyBankInfoPopupBefore || PlayerSafe.ShowPiggyOnStart;
        if (!isPopupDue)
            return null;
        var request = PopupRequest.Create<SafePopup>(PopupPriority.Offer, popup => popup.Initialize());
        return request with { OrderWithinPriority = 3 };
    }

    /// <summary>Adds gems for tasks on the main board. Tasks on event boards don't fill the safe.</summary>
    public void OnEvent(TaskEvents.TaskServed e)
    {
        if (IsActive && CurrentGame.ShownBoard is not { IsEventBoard: true })
            PlayerSafe.AddGems(SafeData, SafeData.GetTaskGemReward(PlayerSafe.PiggyBankLastTaskId), DoesFullSafeExpire);
    }

    /// <summary>Plays an animation on the home screen after a makeover, to remind the player of the safe.</summary>
    public void ShowReminderAnimation()
    {
        if (IsActive && CurrentGame.IsHomeScreenSelected)
            SafeReminderAnimation.FlyTo(MasterController.Instance.RewardFlights.Targets.HomePlayButton!);
    }

    /// <summary>Offers a full safe if it contains enough gems for what the player wants to buy.</summary>
    public bool TryOfferGems(int gemsRequired)
    {
        int maxGems = SafeData.GetMaxGems(PlayerSafe);
        bool isFull = PlayerSafe.PiggyBankTotalGemCount == maxGems;
        if (!IsActive || !isFull)
            return false;
        bool canAffordWithSafe = CurrentGame.Player!.User.Gem + maxGems >= gemsRequired;
        if (!canAffordWithSafe)
            return false;
        SkipFlightOfWaitingGems();
        if (!CurrentGame.IsHomeScreenSelected)
            return false;
        PopupManager.Open<SafePopup>(popup => popup.Initialize(), isAutomatic: true);
        return true;
    }

    private void SkipFlightOfWaitingGems()
    {
        PlayerSafe.WaitingPiggyBankGems = 0;
        SaveBoard();
    }

    /// <summary>Empties the safe after its offer has ended. Gems that didn't fit go into the next safe.</summary>
    internal void ResetSafe()
    {
        int overflow = PlayerSafe.NextLevelPiggyBankGems;
        PlayerSafe.EmptySafe();
        if (overflow > 0)
            PlayerSafe.AddGems(SafeData, overflow, DoesFullSafeExpire);
        PlayerSafe.NextLevelPiggyBankGems = 0;
        SaveBoard();
    }
}
