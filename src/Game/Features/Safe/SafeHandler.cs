namespace RibbonRoom;

/// <summary>Fills the safe, and ends the offer of a full one. The rules of the record itself are in <see cref="PiggyBankEntity"/>.</summary>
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

    /// <summary>The package that opens a safe of the present size.</summary>
    public static SafePackage? CurrentPackage
    {
        get
        {
            var packages = IAPController.GetPackagesConfig().GetSafePackages();
            return packages.ElementAtOrDefault(Math.Min(PlayerSafe.PiggyBankMainLevel, packages.Count - 1));
        }
    }

    /// <summary>A full safe stays on offer for a day from its first showing. Otherwise it waits for as long as it takes.</summary>
    public bool DoesFullSafeExpire { get; private set; }

    /// <summary>The level is asked only of who has not met it.</summary>
    public override bool IsActive =>
        IsInitialized
        && IAPController.CanTakePayments
        && (CurrentGame.PlayerLevel >= SafeData.NecessaryLevel || PlayerSafe.SeenPiggyBankInfoPopupBefore);

    /// <summary>Money on its way is never lost to the clock. Until the store has answered, nobody knows whether there is any.</summary>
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
        // Full without an offer: its popup has to begin one.
        if (DoesFullSafeExpire && !PlayerSafe.IsOfferCountdownStarted() && PlayerSafe.IsFull(SafeData))
            PlayerSafe.ShowPiggyOnStart = true;
        NeedsInitializedBoard = true;
    }

    /// <summary>A player who already knows the safe needs no lesson on it.</summary>
    public override void OnBoardInitialized()
    {
        // A new player's record is not the game's until her first board stands.
        if (CurrentGame.Player != null && PlayerSafe.SeenPiggyBankInfoPopupBefore && Lessons.IsPending(TutorialStepId.SafeInfo))
            Lessons.MarkCompleted(TutorialStepId.SafeInfo);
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

    /// <summary>When the player first meets the safe, when it can be opened, and when it is full.</summary>
    public PopupRequest? GetDuePopup()
    {
        var isPopupDue = !PlayerSafe.SeenPiggyBankInfoPopupBefore || PlayerSafe.ShowPiggyOnStart;
        if (!IsActive || !isPopupDue)
            return null;
        var request = PopupRequest.Create<SafePopup>(PopupPriority.Offer, popup => popup.Initialize());
        return request with { OrderWithinPriority = 3 };
    }

    /// <summary>The customers of an event's board save up for nothing.</summary>
    public void OnEvent(TaskEvents.TaskServed e)
    {
        if (IsActive && CurrentGame.ShownBoard is not { IsEventBoard: true })
            PlayerSafe.AddGems(SafeData, SafeData.GetTaskGemReward(PlayerSafe.PiggyBankLastTaskId), DoesFullSafeExpire);
    }

    /// <summary>A makeover is done: the safe reminds the player at home that there is more to save up for.</summary>
    public void ShowReminderAnimation()
    {
        if (IsActive && CurrentGame.IsHomeScreenSelected)
            SafeReminderAnimation.FlyTo(MasterController.Instance.RewardFlights.Targets.HomePlayButton!);
    }

    /// <summary>A full safe helps out when it holds what the player lacked.</summary>
    public bool TryOfferGems(int gemsRequired)
    {
        int maxGems = SafeData.GetMaxGems(PlayerSafe);
        if (!IsActive || PlayerSafe.PiggyBankTotalGemCount != maxGems)
            return false;
        bool isEnough = CurrentGame.Player!.User.Gem + maxGems >= gemsRequired;
        if (!isEnough)
            return false;
        PlayerSafe.WaitingPiggyBankGems = 0;
        SaveBoard();
        if (!CurrentGame.IsHomeScreenSelected)
            return false;
        PopupManager.Open<SafePopup>(popup => popup.Initialize(), isAutomatic: true);
        return true;
    }

    /// <summary>The gems are gone, except for those that had found no room any more.</summary>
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
