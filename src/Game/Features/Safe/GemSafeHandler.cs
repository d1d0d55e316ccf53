namespace RibbonRoom;

/// <summary>Fills the safe with gems, and ends the time-limited offer to open a full safe.</summary>
public sealed class GemSafeHandler
    : FeatureHandlerBase,
        IFeatureWithIcons,
        IAutoPopupHandler,
        IMissingGemsOfferHandler,
        IPlayerActionHandler
{
    public GemSafeHandler() => ID = FeatureIDs.Safe;

    public static GemSafeHandler? Current => CurrentGame.Features?.GetHandler<GemSafeHandler>();

    public static PiggyBankEntity SavedGemSafe => CurrentGame.Player!.User.PiggyBankEntity;

    public static GemSafeRules GemSafeRules => GemSafeFeature.RemoteConfig.Value.SafeData;

    /// <summary>The package that opens a safe of the current size.</summary>
    public static GemSafePackage? CurrentPackage
    {
        get
        {
            var packages = IAPController.GetPackagesConfig().GetGemSafePackages();
            return packages.ElementAtOrDefault(Math.Min(SavedGemSafe.PiggyBankMainLevel, packages.Count - 1));
        }
    }

    /// <summary>True if the offer to open a full safe ends a day after it was first shown.</summary>
    public bool DoesFullSafeExpire { get; private set; }

    /// <summary>The required level only applies to players who have not seen the safe yet.</summary>
    public override bool IsActive =>
        IsAvailable
        && IAPController.CanTakePayments
        && (CurrentGame.PlayerLevel >= GemSafeRules.NecessaryLevel || SavedGemSafe.SeenPiggyBankInfoPopupBefore);

    /// <summary>
    /// True if a purchase of the safe may be pending, which is unknown while the payment store is not connected. The offer doesn't end
    /// during this time.
    /// </summary>
    private static bool CanPurchaseOfSafeBePending =>
        IAPController.Instance is not { } store
        || !store.IsConnectedToStore()
        || (CurrentPackage is { } package && store.PurchaseProcess.IsPurchaseInProgress(package.GetProductId()));

    public override void Initialize()
    {
        DoesFullSafeExpire = GemSafeFeature.FullSafeExpiryMode.Value != 0;
        IsAvailable = GemSafeRules is { GemRewardConsecutive.Count: > 0, MinMaxGems.Count: > 0 };
        if (!IsAvailable)
            return;
        // The time limit of the offer for the full safe starts only when the popup opens.
        if (DoesFullSafeExpire && !SavedGemSafe.IsOfferCountdownStarted() && SavedGemSafe.IsFull(GemSafeRules))
            SavedGemSafe.ShowPiggyOnStart = true;
        IsWaitingForBoardInitialization = true;
    }

    /// <summary>Skips the tutorial for a player who already knows the safe.</summary>
    public override void OnBoardInitialized()
    {
        if (SavedGemSafe.SeenPiggyBankInfoPopupBefore && Tutorials.IsStepPending(TutorialStepId.SafeInfo))
            Tutorials.MarkStepCompleted(TutorialStepId.SafeInfo);
    }

    public override void UpdateFeature()
    {
        if (!IsActive || !DoesFullSafeExpire || !SavedGemSafe.IsOfferCountdownStarted())
            return;
        if (SavedGemSafe.GetRemainingOfferMs() < 1 && !CanPurchaseOfSafeBePending)
            StartNewSafe();
    }

    public string? GetIconViewName(FeatureIconPosition position) =>
        position == FeatureIconPosition.HomeRight && IsActive ? "GemSafeHomeIcon" : null;

    /// <summary>Returns a request to open the safe's popup when the safe is new to the player, can be opened, or is full.</summary>
    public PopupRequest? GetDuePopupRequest()
    {
        if (!IsActive)
            return null;
        var isPopupDue = !SavedGemSafe.SeenPiggyBankInfoPopupBefore || SavedGemSafe.ShowPiggyOnStart;
        if (!isPopupDue)
            return null;
        var isFirstPopup = !SavedGemSafe.SeenPiggyBankInfoPopupBefore;
        // The tutorial can only follow the first popup, so the popup waits until the tutorial can start.
        if (isFirstPopup && Tutorials.IsStepPending(TutorialStepId.SafeInfo) && !Tutorials.CanTopicStart(TutorialStepId.SafeInfo))
            return null;
        return PopupRequest.Create<GemSafePopup>(PopupPriority.Offer, popup => popup.Initialize()) with
        {
            // The first popup comes before the daily bundles, and can open even if two others have opened at this visit. Otherwise, popups
            // that are due on every day would always take its place.
            OrderWithinPriority = isFirstPopup ? 2 : 5,
            WasDelayedFromEarlierDay = isFirstPopup,
            IsFeatureUnlockedByCurrentLevel = CurrentGame.PlayerLevel == GemSafeRules.NecessaryLevel,
        };
    }

    public void OnTaskCompleted(CompletedTask completed)
    {
        if (IsActive && completed.CanGrantFeaturePoints)
            SavedGemSafe.AddGems(GemSafeRules, GemSafeRules.GetTaskGemReward(SavedGemSafe.PiggyBankLastTaskId), DoesFullSafeExpire);
    }

    /// <summary>Reminds the player of the safe after a makeover.</summary>
    public void RemindPlayerOfSafe()
    {
        if (IsActive && CurrentGame.IsHomeScreenSelected)
            GemSafeReminderAnimation.PlayTowards(CurrentGame.RewardFlights.FlightTargets.HomePlayButton!);
    }

    /// <summary>Opens the popup that sells the safe, if the safe is full and its gems are enough for the wanted purchase.</summary>
    public bool TryOpenMissingGemsOffer(int gemsRequired)
    {
        int maxGems = GemSafeRules.GetMaxGems(SavedGemSafe);
        bool isFull = SavedGemSafe.PiggyBankTotalGemCount == maxGems;
        if (!IsActive || !isFull)
            return false;
        bool canAffordWithSafe = CurrentGame.Player!.User.Gem + maxGems >= gemsRequired;
        if (!canAffordWithSafe)
            return false;
        ShowAllGemsOnHomeIcon();
        bool canOpenPopup = CurrentGame.IsHomeScreenSelected;
        if (canOpenPopup)
            PopupManager.Open<GemSafePopup>(popup => popup.Initialize(), isAutomatic: true);
        return canOpenPopup;
    }

    /// <summary>Makes the icon show the gems that have not flown to it yet.</summary>
    private void ShowAllGemsOnHomeIcon()
    {
        SavedGemSafe.WaitingPiggyBankGems = 0;
        SavePlayerData();
    }

    /// <summary>Empties the safe after its offer has ended. Gems that didn't fit go into the next safe.</summary>
    internal void StartNewSafe()
    {
        int overflow = SavedGemSafe.NextLevelPiggyBankGems;
        SavedGemSafe.ResetToEmpty();
        if (overflow > 0)
            SavedGemSafe.AddGems(GemSafeRules, overflow, DoesFullSafeExpire);
        SavedGemSafe.NextLevelPiggyBankGems = 0;
        SavePlayerData();
    }
}
