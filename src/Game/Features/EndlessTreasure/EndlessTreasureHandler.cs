namespace RibbonRoom;

/// <summary>Knows where on the trail the player stands. The two layouts take turns.</summary>
public sealed class EndlessTreasureHandler : FeatureHandlerBase, IFeatureIconHandler, IPopupHandler, IEventRunHandler
{
    /// <summary>Of a package that stands on the trail, but is not open.</summary>
    internal const int NoOpenStepIndex = -1;

    /// <summary>Laid anew for each start and each cycle, never for a step.</summary>
    private List<EndlessTreasureOfferData>? _trailSteps;

    /// <summary>A step that was paid for while the trail was closed.</summary>
    private EndlessTreasureOfferData? _stepBoughtWhileClosed;

    public EndlessTreasureHandler() => ID = FeatureIDs.EndlessTreasure;

    public static EndlessTreasureHandler? Current => CurrentGame.Features?.GetHandler<EndlessTreasureHandler>();

    public bool IsFashionTrail => User.IsEndlessTreasureFashion;

    public long CycleEndMs => User.EndlessTreasureCycleEnd;

    public override bool IsActive =>
        IsInitialized
        && IAPController.CanTakePayments
        && (CurrentGame.PlayerLevel >= Config.StartLevel || User.EndlessTreasureShownCycle > 0)
        && IsCycleInProgress
        && GetStep(0) != null
        && !EventRun.IsEndPopupDue;

    /// <summary>Whoever bought a step owns the free ones that it opened.</summary>
    public EventRun EventRun => new(User.EndlessTreasureGiftsEnd, IsJoined: PendingFreeSteps.Count > 0, IsEndPopupShown: false);

    /// <summary>The first open step.</summary>
    public int OpenStepIndex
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

    /// <summary>The layouts have a look each.</summary>
    public string PopupViewName => IsFashionTrail ? "FashionTreasurePopup" : "EndlessTreasurePopup";

    public string ReportName => IsFashionTrail ? "fashion_treasure" : "endless_treasure";

    private bool IsCycleInProgress =>
        FeatureCalendarResolver.IsActiveForPlayer(User.EndlessTreasureCycleStart, CycleEndMs, isEndPopupPending: false, NowMs);

    private static EndlessTreasureConfig Config => EndlessTreasureFeature.Config.Value;
    private static UserEntity User => CurrentGame.Player!.User;
    private static long NowMs => DateUtils.GetCurrentMilliseconds();
    private static List<EndlessTreasureOfferData> PendingFreeSteps => User.EndlessTreasureGifts ?? [];
    private static List<int> PackageIds => IAPController.GetPackagesConfig().GetEndlessPackages().ConvertAll(package => package.ID);
    private static IEnumerable<int> BoughtPackageIds =>
        (CurrentGame.Player!.Meta.PurchasedItemEntities?.Select(purchase => purchase.ID) ?? []).Append(User.EndlessTreasureBought);

    private List<EndlessTreasureOfferData> TrailSteps => _trailSteps ??= CreateTrailSteps();

    private EndlessTreasureLayout Layout =>
        IsFashionTrail
            ? EndlessTreasureLayout.CreateFashion(Config, User.EndlessTreasureSteps)
            : EndlessTreasureLayout.CreateStandard(Config, User.EndlessTreasureSteps);

    /// <summary>The end of the cycle at that time, and whether it is an odd one. A cycle includes its last millisecond.</summary>
    public static (long End, bool IsOdd) GetNextCycle(long now, long start, long duration)
    {
        long cycle = now <= start ? -1 : (now - start - 1) / duration;
        long end = start + (cycle + 1) * duration;
        return (end, IsOdd: cycle % 2 != 0);
    }

    public override void Initialize()
    {
        IsInitialized = Config is { EndlessOfferDataList.Count: > 0, FashionOfferDataList.Count: > 0, DurationMs: > 0 };
        if (!IsInitialized)
            return;
        if (User.EndlessTreasureCycleStart == 0)
            RestoreCycleStart();
        // Older records don't tell it, and an order may still come that is paid late.
        if (User.EndlessTreasureBought == 0)
            User.EndlessTreasureBought = BoughtPackageIds.LastOrDefault(PackageIds.Contains);
        if (User.EndlessTreasureGifts is null)
            RestoreFreeSteps();
        // Nobody could walk past a step that the store no longer sells.
        var areSavedStepsSellable = User.EndlessTreasureSteps?.TrueForAll(step => IsFreeStep(step) || IsSold(step)) ?? true;
        if (!areSavedStepsSellable)
            User.EndlessTreasureSteps = null;
        if (!EventRun.IsEndPopupDue)
            StartNewCycleIfDue();
    }

    public override void UpdateFeature()
    {
        if (!IsCycleInProgress && !EventRun.IsEndPopupDue)
            StartNewCycleIfDue();
    }

    public string? GetIconViewName(FeatureIconPosition position)
    {
        if (position != FeatureIconPosition.HomeLeft || !IsActive)
            return null;
        return IsFashionTrail ? "FashionTreasureIcon" : "EndlessTreasureIcon";
    }

    /// <summary>Each trail opens by itself once, while the next step is free, and whenever a step was paid for while it was closed.</summary>
    public PopupRequest? GetDuePopup()
    {
        if (!IsActive)
            return null;
        if (_stepBoughtWhileClosed != null)
            return PopupRequest.Create<EndlessTreasurePopup>(PopupPriority.Hers, ShowBoughtStep, PopupViewName);
        var wasCycleShown = User.EndlessTreasureShownCycle == CycleEndMs;
        if (wasCycleShown || PopupManager.WasOpenedToday<EndlessTreasurePopup>() || !IsOpenStepFree())
            return null;
        return PopupRequest.Create<EndlessTreasurePopup>(PopupPriority.Offer, ShowNewCycle, PopupViewName) with { OrderWithinPriority = 2 };
    }

    public bool IsOpenStepFree() => IsFreeStep(GetStep(0));

    /// <summary>The first package that the player has yet to buy; at the end the dearest.</summary>
    public static ShopBasePackage? GetNextPackageToBuy()
    {
        var packages = IAPController.GetPackagesConfig().GetEndlessPackages();
        return packages.Find(package => !BoughtPackageIds.Contains(package.ID)) ?? packages.LastOrDefault();
    }

    /// <summary>None beyond the end of a trail that has one.</summary>
    /// <param name="stepsAhead">Counted from the open step.</param>
    public EndlessTreasureOfferData? GetStep(int stepsAhead)
    {
        if (stepsAhead < PendingFreeSteps.Count)
            return PendingFreeSteps[stepsAhead];
        int index = OpenStepIndex + stepsAhead;
        bool isBeyondEnd = index >= Layout.Steps.Count && Layout.AreRepeatedStepsFree(Config.ResetStepAtInit);
        return isBeyondEnd ? null : Layout.GetStepAt(TrailSteps, index, Config.ResetStepAtInit);
    }

    /// <summary>Takes the open step, if it is free.</summary>
    public GrantedRewards ClaimFreeStep()
    {
        var step = GetStep(0);
        if (PendingFreeSteps.Count > 0)
            PendingFreeSteps.RemoveAt(0);
        else if (!IsFreeStep(step))
            return new([]);
        MoveToNextStep();
        EventBus<ReportEvents.EndlessOfferClaimed>.Raise(new(OpenStepIndex, 1, ReportName, CurrentGame.Player!));
        return step.GrantReward(ReportName);
    }

    public GrantedRewards ClaimRemainingRewards()
    {
        List<GrantedRewards> claimedRewards = [];
        while (PendingFreeSteps.Count > 0)
            claimedRewards.Add(ClaimFreeStep());
        StartNewCycleIfDue();
        return GrantedRewards.Combine(claimedRewards);
    }

    /// <summary>What a package holds: the trail's next step of that name, else the one that the configuration knows.</summary>
    public EndlessTreasureOfferData? FindStepOfPackage(int packageId) =>
        new[] { GetStep(0) }
            .Concat(TrailSteps)
            .Concat(Config.EndlessOfferDataList!)
            .Concat(Config.FashionOfferDataList!)
            .FirstOrDefault(step => step?.ProductId == $"{packageId}");

    /// <summary>What the open step leads to, up to the next that has a price.</summary>
    internal IEnumerable<EndlessTreasureOfferData> GetFreeStepsAfterOpenStep() =>
        Enumerable.Range(1, Layout.Steps.Count).Select(GetStep).OfType<EndlessTreasureOfferData>().TakeWhile(IsFreeStep);

    /// <summary>Whether this package is what the open step sells.</summary>
    internal bool IsSoldByOpenStep(int packageId) => GetStep(0)?.ProductId == $"{packageId}";

    /// <summary>An order that arrives late moves nobody who has walked on since, or walks another trail by now.</summary>
    internal bool IsForOpenStep(PendingPurchase purchase) =>
        purchase.Turn == CycleEndMs && purchase.Step == OpenStepIndex && IsSoldByOpenStep(purchase.PackageID);

    internal void CompletePurchase(int packageId)
    {
        var boughtStep = GetStep(0);
        User.EndlessTreasureGifts = [.. GetFreeStepsAfterOpenStep()];
        User.EndlessTreasureGiftsEnd = CycleEndMs;
        User.EndlessTreasureBought = packageId;
        MoveToNextStep();
        if (!PopupManager.IsPopupActive<EndlessTreasurePopup>())
            _stepBoughtWhileClosed = boughtStep;
        EventBus<ReportEvents.EndlessOfferClaimed>.Raise(new(OpenStepIndex, 0, ReportName, CurrentGame.Player!));
    }

    /// <summary>A new cycle begins the trail anew, once: a clock that goes to and fro finds each trail as it was left.</summary>
    internal void StartNewCycleIfDue()
    {
        if (!IsCycleInProgress)
        {
            var (end, isFashion) = GetNextCycle(NowMs, Config.StartTimeMs, Config.DurationMs);
            if (end != CycleEndMs)
                StartCycle(end, isFashion);
        }
        _trailSteps = null;
    }

    private void StartCycle(long end, bool isFashion)
    {
        // Her gifts go with her, and she has passed them when she returns. The other layout's place is 0.
        User.EndlessTreasureLeft[CycleEndMs] = PendingFreeSteps.Count + User.EndlessTreasureIndex + User.EndlessTreasureFashionIndex;
        // Before the first cycle there is none.
        User.EndlessTreasureCycleStart = Math.Max(Config.StartTimeMs, end - Config.DurationMs);
        User.EndlessTreasureCycleEnd = end;
        User.IsEndlessTreasureFashion = isFashion;
        User.EndlessTreasureIndex = 0;
        User.EndlessTreasureFashionIndex = 0;
        User.EndlessTreasureSteps = null;
        OpenStepIndex = User.EndlessTreasureLeft.GetValueOrDefault(CycleEndMs) - PendingFreeSteps.Count;
        ShopHelper.RemoveOldPeriods(User.EndlessTreasureLeft, CycleEndMs);
        SaveBoard();
    }

    /// <summary>Older records know only the end of their cycle.</summary>
    private void RestoreCycleStart()
    {
        User.EndlessTreasureCycleStart = CycleEndMs - Config.DurationMs;
        var hasLeftFirstStep = User.EndlessTreasureIndex > 0 || User.EndlessTreasureFashionIndex > 0;
        if (hasLeftFirstStep)
            User.IsEndlessTreasureFashion = User.EndlessTreasureFashionIndex > 0;
        else
            User.IsEndlessTreasureFashion = GetNextCycle(CycleEndMs, Config.StartTimeMs, Config.DurationMs).IsOdd;
    }

    /// <summary>Older records know only her place. What she has bought may have gone from the shop with the update.</summary>
    private void RestoreFreeSteps()
    {
        if (!Config.ResetStepAtInit)
            _trailSteps = Layout.GetStepsForPlayer(OpenStepIndex, [.. PackageIds, User.EndlessTreasureBought], BoughtPackageIds);
        var hasBought = TrailSteps.Take(OpenStepIndex).Any(step => !IsFreeStep(step));
        User.EndlessTreasureGifts = hasBought && IsOpenStepFree() ? [GetStep(0)!, .. GetFreeStepsAfterOpenStep()] : [];
        User.EndlessTreasureGiftsEnd = CycleEndMs;
        _trailSteps = null;
    }

    private void ShowNewCycle(EndlessTreasurePopup popup)
    {
        User.EndlessTreasureShownCycle = CycleEndMs;
        popup.Initialize();
    }

    /// <summary>The player sees herself take it.</summary>
    private void ShowBoughtStep(EndlessTreasurePopup popup)
    {
        var boughtStep = _stepBoughtWhileClosed;
        _stepBoughtWhileClosed = null;
        popup.Initialize(boughtStep);
    }

    private List<EndlessTreasureOfferData> CreateTrailSteps()
    {
        if (Config.ResetStepAtInit)
            return [.. Layout.Steps];
        return Layout.GetStepsForPlayer(OpenStepIndex, PackageIds, BoughtPackageIds);
    }

    private static bool IsSold(EndlessTreasureOfferData step) => PackageIds.Exists(package => $"{package}" == step.ProductId);

    private static bool IsFreeStep(EndlessTreasureOfferData? step) => step?.ProductId == EndlessTreasureLayout.FreePackageID;

    private void MoveToNextStep()
    {
        User.EndlessTreasureSteps ??= [.. Layout.Steps];
        OpenStepIndex = Layout.GetNextIndex(OpenStepIndex, PackageIds, BoughtPackageIds, Config.ResetStepAtInit);
    }
}
