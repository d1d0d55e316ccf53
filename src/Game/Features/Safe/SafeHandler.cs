namespace RibbonRoom;

/// <summary>Fills the safe, and ends the offer to open a full one.</summary>
public sealed class SafeHandler
    : FeatureHandlerBase,
        IFeatureWithIcons,
        IAutoPopupHandler,
        IMissingGemsOfferHandler,
        IEventReceiver<TaskEvents.CustomerTaskCompleted>
{
    public SafeHandler() => ID = FeatureIDs.Safe;

    public static SafeHandler? Current => CurrentGame.Features?.GetHandler<SafeHandler>();

    public static PiggyBankEntity SavedSafe => CurrentGame.Player!.User.PiggyBankEntity;

    public static SafeRules SafeRules => SafeFeature.Config.Value.SafeData;

    /// <summary>The package that opens a safe of the current size.</summary>
    public static SafePackage? CurrentPackage
    {
        get
        {
            var packages = IAPController.GetPackagesConfig().GetSafePackages();
            return packages.ElementAtOrDefault(Math.Min(SavedSafe.PiggyBankMainLevel, packages.Count - 1));
        }
    }

    /// <summary>True if the offer to open a full safe ends a day after it was first shown.</summary>
    public bool DoesFullSafeExpire { get; private set; }

    /// <summary>The required level only applies to players who have not seen the safe yet.</summary>
    public override bool IsActive =>
        IsInitialized
        && IAPController.CanTakePayments
        && (CurrentGame.PlayerLevel >= SafeRules.NecessaryLevel || SavedSafe.SeenPiggyBankInfoPopupBefore);

    /// <summary>
    /// True if a purchase of the safe may be pending, also while the payment store is not connected. The offer doesn't end during this
    /// time.
    /// </summary>
    private static bool CanPurchaseOfSafeBePending =>
        IAPController.Instance is not { } store
        || !store.IsConnectedToStore()
        || (CurrentPackage is { } package && store.IsPurchaseInProgress(package.GetProductId()));

    public override void Initialize()
    {
        DoesFullSafeExpire = SafeFeature.FullSafeExpirySwitch.Value != 0;
        IsInitialized = SafeRules is { GemRewardConsecutive.Count: > 0, MinMaxGems.Count: > 0 };
        if (!IsInitialized)
            return;
        // The popup must open to start the offer of the full safe.
        if (DoesFullSafeExpire && !SavedSafe.IsFullSafeCountdownStarted() && SavedSafe.IsSafeFull(SafeRules))
            SavedSafe.ShowPiggyOnStart = true;
        IsWaitingForBoardInitialization = true;
    }

    /// <summary>Skips the tutorial for a player who already knows the safe.</summary>
    public override void OnBoardInitialized()
    {
        // CurrentGame.Player is null for a new player until the first board is built.
        if (CurrentGame.Player != null && SavedSafe.SeenPiggyBankInfoPopupBefore && Tutorials.IsStepPending(TutorialStepId.SafeInfo))
            Tutorials.MarkStepCompleted(TutorialStepId.SafeInfo);
    }

    public override void UpdateFeature()
    {
        if (!IsActive || !DoesFullSafeExpire || !SavedSafe.IsFullSafeCountdownStarted())
            return;
        if (SavedSafe.GetFullSafeCountdownMs() < 1 && !CanPurchaseOfSafeBePending)
            StartNewSafe();
    }

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && IsActive ? "SafeHomeIcon" : null;

    /// <summary>Returns a request to open the safe's popup when the safe is new to the player, can be opened, or is full.</summary>
    public PopupRequest? GetDuePopupRequest()
    {
        if (!IsActive)
            return null;
        var isPopupDue = !SavedSafe.SeenPiggyBankInfoPopupBefore || SavedSafe.ShowPiggyOnStart;
        if (!isPopupDue)
            return null;
        var request = PopupRequest.Create<SafePopup>(PopupPriority.Offer, popup => popup.Initialize());
        return request with { OrderWithinPriority = 3 };
    }

    /// <summary>Adds gems for tasks on the main board. Tasks on event boards don't fill the safe.</summary>
    public void OnEvent(TaskEvents.CustomerTaskCompleted e)
    {
        if (IsActive && CurrentGame.ShownBoard is not { IsEventBoard: true })
            SavedSafe.AddGemsToSafe(SafeRules, SafeRules.GetTaskGemReward(SavedSafe.PiggyBankLastTaskId), DoesFullSafeExpire);
    }

    /// <summary>Reminds the player of the safe after a makeover.</summary>
    public void RemindPlayerOfSafe()
    {
        if (IsActive && CurrentGame.IsHomeScreenSelected)
            SafeReminderAnimation.PlayTowards(MasterController.Instance.RewardFlights.FlightTargets.HomePlayButton!);
    }

    /// <summary>Opens the popup that sells the safe, if the safe is full and its gems are enough for the wanted purchase.</summary>
    public bool TryOpenMissingGemsOffer(int gemsRequired)
    {
        int maxGems = SafeRules.GetMaxGems(SavedSafe);
        bool isFull = SavedSafe.PiggyBankTotalGemCount == maxGems;
        if (!IsActive || !isFull)
            return false;
        bool canAffordWithSafe = CurrentGame.Player!.User.Gem + maxGems >= gemsRequired;
        if (!canAffordWithSafe)
            return false;
        ClearGemsWaitingToFly();
        if (!CurrentGame.IsHomeScreenSelected)
            return false;
        PopupManager.Open<SafePopup>(popup => popup.Initialize(), isAutomatic: true);
        return true;
    }

    private void ClearGemsWaitingToFly()
    {
        SavedSafe.WaitingPiggyBankGems = 0;
        SavePlayerData();
    }

    /// <summary>Empties the safe after its offer has ended. Gems that didn't fit go into the next safe.</summary>
    internal void StartNewSafe()
    {
        int overflow = SavedSafe.NextLevelPiggyBankGems;
        SavedSafe.EmptySafe();
        if (overflow > 0)
            SavedSafe.AddGemsToSafe(SafeRules, overflow, DoesFullSafeExpire);
        SavedSafe.NextLevelPiggyBankGems = 0;
        SavePlayerData();
    }
}
