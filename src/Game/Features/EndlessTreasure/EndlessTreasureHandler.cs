namespace RibbonRoom;

/// <summary>
/// Manages the player's position on the trail of steps. When the time of a trail is over, a new one starts (a new cycle). The two layouts
/// alternate.
/// </summary>
public sealed class EndlessTreasureHandler : FeatureHandlerBase, IFeatureWithIcons, IAutoPopupHandler, IEventRunHandler
{
    /// <summary>Saved as the step index of a purchase if the current step does not sell the purchased package.</summary>
    internal const int StepIndexIfPackageNotOffered = -1;

    /// <summary>The steps of the current trail, created at each start of the game and in each cycle.</summary>
    private List<RewardBundleData>? _stepsOfferedToPlayer;

    /// <summary>A step that was paid for while the popup was closed.</summary>
    private RewardBundleData? _stepBoughtWhilePopupClosed;

    public EndlessTreasureHandler() => ID = FeatureIDs.EndlessTreasure;

    public static EndlessTreasureHandler? Current => CurrentGame.Features?.GetHandler<EndlessTreasureHandler>();

    public bool IsFashionTrail => User.IsEndlessTreasureFashion;

    public long TrailEndTimeMs => User.EndlessTreasureCycleEnd;

    public override bool IsActive =>
        IsAvailable
        && IAPController.CanTakePayments
        && (CurrentGame.PlayerLevel >= Config.StartLevel || User.EndlessTreasureShownCycle > 0)
        && IsWithinTrailTime
        && GetUpcomingStep(0) != null
        && !EventRun.IsEndPopupDue;

    /// <summary>
    /// Only a player with unclaimed free steps counts as having joined. The rewards of these steps are granted when the cycle ends.
    /// </summary>
    public EventRun EventRun => new(User.EndlessTreasureGiftsEnd, HasPlayerJoined: UnclaimedFreeSteps.Count > 0, WasEndPopupShown: false);

    /// <summary>The index of the first step that the player has not claimed.</summary>
    public int CurrentStepIndex
    {
        get => IsFashionTrail ? User.EndlessTreasureFashionIndex : User.EndlessTreasureIndex;
        private set
        {
            if (IsFashionTrail)
                User.EndlessTreasureFashionIndex = value;
            else
                User.EndlessTreasureIndex = value;
        }
    }

    /// <summary>Each layout has its own popup.</summary>
    public string PopupViewName => IsFashionTrail ? "FashionTreasurePopup" : "EndlessTreasurePopup";

    public string RewardReasonForAnalytics => IsFashionTrail ? "fashion_treasure" : "endless_treasure";

    private bool IsWithinTrailTime =>
        FeatureCalendar.IsEventRunActiveForPlayer(User.EndlessTreasureCycleStart, TrailEndTimeMs, isEndPopupPending: false, NowMs);

    private static EndlessTreasureConfig Config => EndlessTreasureFeature.RemoteConfig.Value;
    private static UserEntity User => CurrentGame.Player!.User;
    private static long NowMs => DateUtils.GetCurrentUnixMilliseconds();
    private static List<RewardBundleData> UnclaimedFreeSteps => User.EndlessTreasureGifts ?? [];
    private static List<int> PackageIdsOnSale =>
        IAPController.GetPackagesConfig().GetEndlessTreasurePackages().ConvertAll(package => package.ID);
    private static IEnumerable<int> BoughtPackageIds =>
        (CurrentGame.Player!.Meta.PurchasedItemEntities?.Select(purchase => purchase.ID) ?? []).Append(User.EndlessTreasureBought);

    private List<RewardBundleData> StepsOfferedToPlayer => _stepsOfferedToPlayer ??= CreateStepsOfferedToPlayer(PackageIdsOnSale);

    private EndlessTreasureTrail CurrentTrail =>
        IsFashionTrail
            ? EndlessTreasureTrail.CreateFashionTrail(Config, User.EndlessTreasureSteps)
            : EndlessTreasureTrail.CreateStandardTrail(Config, User.EndlessTreasureSteps);

    /// <summary>
    /// Returns the end of the cycle at the given time, and whether the number of the cycle is odd. A cycle includes its last millisecond.
    /// </summary>
    public static (long End, bool IsOdd) GetTrailEndTimeAndParity(long timeMs, long firstTrailStartMs, long trailDurationMs)
    {
        long cycleIndex = timeMs <= firstTrailStartMs ? -1 : (timeMs - firstTrailStartMs - 1) / trailDurationMs;
        long end = firstTrailStartMs + (cycleIndex + 1) * trailDurationMs;
        return (end, IsOdd: cycleIndex % 2 != 0);
    }

    public override void Initialize()
    {
        IsAvailable = Config is { EndlessOfferDataList.Count: > 0, FashionOfferDataList.Count: > 0, DurationMs: > 0 };
        if (!IsAvailable)
            return;
        RestoreValuesMissingInOlderSaves();
        RemoveSavedTrailIfPackageNotSold();
        if (!EventRun.IsEndPopupDue)
            StartNewTrailIfDue();
    }

    private void RestoreValuesMissingInOlderSaves()
    {
        if (User.EndlessTreasureCycleStart == 0)
            RestoreMissingTrailStartTime();
        // Older saves do not contain the last bought package.
        if (User.EndlessTreasureBought == 0)
            User.EndlessTreasureBought = BoughtPackageIds.LastOrDefault(PackageIdsOnSale.Contains);
        if (User.EndlessTreasureGifts is null)
            RestoreMissingFreeSteps();
    }

    private static void RemoveSavedTrailIfPackageNotSold()
    {
        // The player could never get past a saved step that the store no longer sells, so the saved trail is dropped.
        var hasUnsellableStep = User.EndlessTreasureSteps?.Exists(step => !IsFreeStep(step) && !IsPackageOfStepOnSale(step)) == true;
        if (hasUnsellableStep)
            User.EndlessTreasureSteps = null;
    }

    public override void UpdateFeature()
    {
        if (!IsWithinTrailTime && !EventRun.IsEndPopupDue)
            StartNewTrailIfDue();
    }

    public string? GetIconViewName(FeatureIconPosition position)
    {
        if (position != FeatureIconPosition.HomeLeft || !IsActive)
            return null;
        return IsFashionTrail ? "FashionTreasureIcon" : "EndlessTreasureIcon";
    }

    /// <summary>
    /// Opens the popup once in each cycle if the next step is free, and whenever a step was paid for while the popup was closed.
    /// </summary>
    public PopupRequest? GetDuePopupRequest()
    {
        if (!IsActive)
            return null;
        if (_stepBoughtWhilePopupClosed != null)
            return PopupRequest.Create<EndlessTreasurePopup>(PopupPriority.RequestedByPlayer, ShowBoughtStepInPopup, PopupViewName);
        var wasCycleShown = User.EndlessTreasureShownCycle == TrailEndTimeMs;
        if (wasCycleShown || PopupManager.WasOpenedToday<EndlessTreasurePopup>() || !IsCurrentStepFree())
            return null;
        var isFirstTrail = User.EndlessTreasureShownCycle == 0;
        return PopupRequest.Create<EndlessTreasurePopup>(PopupPriority.Offer, ShowNewTrailInPopup, PopupViewName) with
        {
            // The first popup comes before the daily bundles, and can open even if two others have opened at this visit. Otherwise, popups
            // that are due on every day would always take its place.
            OrderWithinPriority = isFirstTrail ? 1 : 4,
            WasDelayedFromEarlierDay = isFirstTrail,
            IsFeatureUnlockedByCurrentLevel = CurrentGame.PlayerLevel == Config.StartLevel,
        };
    }

    public bool IsCurrentStepFree() => IsFreeStep(GetUpcomingStep(0));

    /// <summary>Returns the first package that the player has not bought, or the most expensive package if all were bought.</summary>
    public static ShopPackage? GetNextPackageToBuy()
    {
        var packages = IAPController.GetPackagesConfig().GetEndlessTreasurePackages();
        return packages.Find(package => !BoughtPackageIds.Contains(package.ID)) ?? packages.LastOrDefault();
    }

    /// <summary>Returns the current step or a step after it, or null beyond the end of the trail.</summary>
    public RewardBundleData? GetUpcomingStep(int stepsAhead)
    {
        if (stepsAhead < UnclaimedFreeSteps.Count)
            return UnclaimedFreeSteps[stepsAhead];
        int index = CurrentStepIndex + stepsAhead;
        return IsBeyondTrailEnd(index) ? null : CurrentTrail.GetStepAt(StepsOfferedToPlayer, index, Config.ResetStepAtInit);
    }

    /// <summary>Claims the current step, if it is free.</summary>
    public GrantedRewards ClaimRewardsOfFreeStep() =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var step = GetUpcomingStep(0);
            var canClaimStep = UnclaimedFreeSteps.Count > 0 || IsFreeStep(step);
            return canClaimStep ? ClaimStep(step!) : new([]);
        });

    public GrantedRewards ClaimRemainingRewards()
    {
        List<GrantedRewards> claimedRewards = [];
        SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
        {
            claimedRewards.Clear();
            foreach (var step in UnclaimedFreeSteps.ToList())
                runStep(() => claimedRewards.Add(ClaimStep(step)));
            runStep(StartNewTrailIfDue);
        });
        return GrantedRewards.CombineGrantedRewards(claimedRewards);
    }

    /// <summary>
    /// Returns the step that is paid for with a package: the current step if possible, or else the first such step on the trail or in the
    /// config.
    /// </summary>
    public RewardBundleData? FindStepOfPackage(int packageId) =>
        new[] { GetUpcomingStep(0) }
            .Concat(StepsOfferedToPlayer)
            .Concat(Config.EndlessOfferDataList!)
            .Concat(Config.FashionOfferDataList!)
            .FirstOrDefault(step => step?.ProductId == $"{packageId}");

    /// <summary>Returns the free steps after the current one, up to the next paid step.</summary>
    internal IEnumerable<RewardBundleData> GetFreeStepsAfterCurrentStep() =>
        Enumerable.Range(1, CurrentTrail.Steps.Count).Select(GetUpcomingStep).OfType<RewardBundleData>().TakeWhile(IsFreeStep);

    internal bool DoesCurrentStepSellPackage(int packageId) => GetUpcomingStep(0)?.ProductId == $"{packageId}";

    /// <summary>
    /// True if the purchase pays for the current step. False if it was confirmed so late that the player is already at another step or in
    /// another cycle.
    /// </summary>
    internal bool DoesPurchasePayForCurrentStep(PendingPurchase purchase) =>
        purchase.OfferRunId == TrailEndTimeMs && purchase.Step == CurrentStepIndex && DoesCurrentStepSellPackage(purchase.PackageID);

    internal void CompleteBoughtStep(int packageId)
    {
        var boughtStep = GetUpcomingStep(0);
        User.EndlessTreasureGifts = [.. GetFreeStepsAfterCurrentStep()];
        User.EndlessTreasureGiftsEnd = TrailEndTimeMs;
        User.EndlessTreasureBought = packageId;
        MoveToNextStep();
        if (!PopupManager.IsPopupActive<EndlessTreasurePopup>())
            _stepBoughtWhilePopupClosed = boughtStep;
        EventBus<AnalyticsEvents.EndlessTreasureStepClaimed>.Raise(
            new(CurrentStepIndex, OneIfStepWasFree: 0, RewardReasonForAnalytics, CurrentGame.Player!)
        );
    }

    /// <summary>
    /// Starts a new cycle if the current one is over. The progress of each cycle is saved, because a cycle may continue after a change of
    /// the system clock.
    /// </summary>
    internal void StartNewTrailIfDue()
    {
        if (!IsWithinTrailTime)
        {
            var (end, isFashion) = GetTrailEndTimeAndParity(NowMs, Config.StartTimeMs, Config.DurationMs);
            if (end != TrailEndTimeMs)
                StartTrail(end, isFashion);
        }
        _stepsOfferedToPlayer = null;
    }

    private void StartTrail(long endMs, bool isFashionTrail)
    {
        SavePassedStepCount();
        // Before the configured start, no cycle may run, so its start and end are then the same.
        User.EndlessTreasureCycleStart = Math.Max(Config.StartTimeMs, endMs - Config.DurationMs);
        User.EndlessTreasureCycleEnd = endMs;
        User.IsEndlessTreasureFashion = isFashionTrail;
        User.EndlessTreasureSteps = null;
        RestorePassedStepCount();
        ShelfRestocker.RemoveOldStockPeriods(User.EndlessTreasureLeft, endMs);
        SavePlayerData();
    }

    private GrantedRewards ClaimStep(RewardBundleData step)
    {
        UnclaimedFreeSteps.Remove(step);
        MoveToNextStep();
        EventBus<AnalyticsEvents.EndlessTreasureStepClaimed>.Raise(
            new(CurrentStepIndex, OneIfStepWasFree: 1, RewardReasonForAnalytics, CurrentGame.Player!)
        );
        return step.GrantReward(RewardReasonForAnalytics);
    }

    /// <summary>
    /// Saves how many steps the player has passed in the current cycle, including free steps that are unlocked but not claimed.
    /// </summary>
    private void SavePassedStepCount()
    {
        // Each cycle uses only one of the two indexes; the other is 0.
        int openStepIndex = User.EndlessTreasureIndex + User.EndlessTreasureFashionIndex;
        User.EndlessTreasureLeft[TrailEndTimeMs] = openStepIndex + UnclaimedFreeSteps.Count;
    }

    private void RestorePassedStepCount()
    {
        int passedStepCount = User.EndlessTreasureLeft.GetValueOrDefault(TrailEndTimeMs);
        User.EndlessTreasureIndex = 0;
        User.EndlessTreasureFashionIndex = 0;
        CurrentStepIndex = passedStepCount - UnclaimedFreeSteps.Count;
    }

    /// <summary>Calculates the start of the cycle for older saves, which contain only its end.</summary>
    private void RestoreMissingTrailStartTime()
    {
        User.EndlessTreasureCycleStart = TrailEndTimeMs - Config.DurationMs;
        var hasLeftFirstStep = User.EndlessTreasureIndex > 0 || User.EndlessTreasureFashionIndex > 0;
        if (hasLeftFirstStep)
            User.IsEndlessTreasureFashion = User.EndlessTreasureFashionIndex > 0;
        else
            User.IsEndlessTreasureFashion = GetTrailEndTimeAndParity(TrailEndTimeMs, Config.StartTimeMs, Config.DurationMs).IsOdd;
    }

    /// <summary>Restores the list of owned free steps, which older saves do not contain.</summary>
    private void RestoreMissingFreeSteps()
    {
        // The trail must contain the bought package, even if it is no longer on sale.
        List<int> packageIds = [.. PackageIdsOnSale, User.EndlessTreasureBought];
        var trail = CreateStepsOfferedToPlayer(packageIds);
        var hasBoughtStep = trail.Take(CurrentStepIndex).Any(step => !IsFreeStep(step));
        User.EndlessTreasureGifts = hasBoughtStep ? GetFreeStepsFromCurrentStep(trail) : [];
        User.EndlessTreasureGiftsEnd = TrailEndTimeMs;
    }

    private List<RewardBundleData> GetFreeStepsFromCurrentStep(List<RewardBundleData> trailSteps)
    {
        var indexOneTrailAhead = CurrentStepIndex + CurrentTrail.Steps.Count;
        List<RewardBundleData> freeSteps = [];
        for (var index = CurrentStepIndex; index <= indexOneTrailAhead && !IsBeyondTrailEnd(index); index++)
        {
            var step = CurrentTrail.GetStepAt(trailSteps, index, Config.ResetStepAtInit);
            if (!IsFreeStep(step))
                break;
            freeSteps.Add(step);
        }
        return freeSteps;
    }

    private bool IsBeyondTrailEnd(int stepIndex) =>
        stepIndex >= CurrentTrail.Steps.Count && CurrentTrail.EndsAfterLastStep(Config.ResetStepAtInit);

    private void ShowNewTrailInPopup(EndlessTreasurePopup popup)
    {
        User.EndlessTreasureShownCycle = TrailEndTimeMs;
        popup.Initialize();
    }

    private void ShowBoughtStepInPopup(EndlessTreasurePopup popup)
    {
        var boughtStep = _stepBoughtWhilePopupClosed;
        _stepBoughtWhilePopupClosed = null;
        popup.Initialize(boughtStep);
    }

    private List<RewardBundleData> CreateStepsOfferedToPlayer(List<int> packageIds)
    {
        if (Config.ResetStepAtInit)
            return [.. CurrentTrail.Steps];
        return CurrentTrail.GetStepsOfferedToPlayer(CurrentStepIndex, packageIds, BoughtPackageIds);
    }

    private static bool IsPackageOfStepOnSale(RewardBundleData step) => PackageIdsOnSale.Exists(package => $"{package}" == step.ProductId);

    private static bool IsFreeStep(RewardBundleData? step) => step?.ProductId == EndlessTreasureTrail.FreeStepProductId;

    private void MoveToNextStep()
    {
        User.EndlessTreasureSteps ??= [.. CurrentTrail.Steps];
        CurrentStepIndex = CurrentTrail.GetNextStepIndex(CurrentStepIndex, PackageIdsOnSale, BoughtPackageIds, Config.ResetStepAtInit);
    }
}
