namespace RibbonRoom;

/// <summary>Knows where on the trail the player stands. The two layouts take turns.</summary>
public sealed class EndlessTreasureOfferHandler : FeatureHandlerBase, IFeatureIconHandler, IPopupHandler, IEventRunHandler
{
    /// <summary>Of a package that stands on the trail, but is not open.</summary>
    internal const int NoStep = -1;

    /// <summary>Laid anew for each start and each cycle, never for a step.</summary>
    private List<EndlessTreasureOfferData>? _trail;

    /// <summary>A step that was paid for while the trail was closed.</summary>
    private EndlessTreasureOfferData? _taken;

    public EndlessTreasureOfferHandler() => ID = FeatureIDs.EndlessTreasure;

    public static EndlessTreasureOfferHandler? Current => CurrentGame.Features?.GetHandler<EndlessTreasureOfferHandler>();

    public bool IsFashionActive => User.IsEndlessTreasureFashion;

    public long CycleEnd => User.EndlessTreasureCycleEnd;

    public override bool IsActive =>
        IsInitialized
        && IAPController.TakesPayments
        && (CurrentGame.PlayerLevel >= Config.StartLevel || User.EndlessTreasureShownCycle > 0)
        && IsUnderWay
        && GetStep(0) != null
        && !Turn.IsGoodbyeDue;

    /// <summary>Whoever bought a step owns the free ones that it opened.</summary>
    public EventRun Turn => new(User.EndlessTreasureGiftsEnd, IsJoined: Gifts.Count > 0, IsClosed: false);

    /// <summary>The first open step.</summary>
    public int EndlessIndex
    {
        get => IsFashionActive ? User.EndlessTreasureFashionIndex : User.EndlessTreasureIndex;
        private set
        {
            if (IsFashionActive)
                User.EndlessTreasureFashionIndex = value;
            else
                User.EndlessTreasureIndex = value;
        }
    }

    /// <summary>The layouts have a look each.</summary>
    public string PopupView => IsFashionActive ? "FashionTreasurePopup" : "EndlessTreasurePopup";

    public string Trigger => IsFashionActive ? "fashion_treasure" : "endless_treasure";

    private bool IsUnderWay => FeatureCalendarResolver.IsHers(User.EndlessTreasureCycleStart, CycleEnd, isOwing: false, Now);

    private static BalanceEndlessConfigModel Config => EndlessTreasureFeature.Config.Value;
    private static UserEntity User => CurrentGame.Player!.User;
    private static long Now => DateUtils.CurrentMillisecond();
    private static List<EndlessTreasureOfferData> Gifts => User.EndlessTreasureGifts ?? [];
    private static List<int> Packages => IAPController.GetIAPConfig().GetEndlessPackages().ConvertAll(package => package.ID);
    private static IEnumerable<int> History =>
        (CurrentGame.Player!.Meta.PurchasedItemEntities?.Select(purchase => purchase.ID) ?? []).Append(User.EndlessTreasureBought);

    private List<EndlessTreasureOfferData> ActiveEndlessTreasureOfferDataList =>
        _trail ??= Config.ResetStepAtInit ? [.. Layout.Steps] : Layout.GetEndlessOfferDataList(EndlessIndex, Packages, History);

    private EndlessLayout Layout =>
        IsFashionActive
            ? EndlessLayout.Fashion(Config, User.EndlessTreasureSteps)
            : EndlessLayout.Standard(Config, User.EndlessTreasureSteps);

    /// <summary>The end of the cycle at that time, and whether it is an odd one. A cycle includes its last millisecond.</summary>
    public static (long End, bool IsOdd) GetNextCyclePhase(long now, long start, long duration)
    {
        long cycle = now <= start ? -1 : (now - start - 1) / duration;
        return (start + (cycle + 1) * duration, cycle % 2 != 0);
    }

    public override void Initialize()
    {
        IsInitialized = Config is { EndlessOfferDataList.Count: > 0, FashionOfferDataList.Count: > 0, DurationMs: > 0 };
        if (!IsInitialized)
            return;
        if (User.EndlessTreasureCycleStart == 0)
            FindFirstTurn();
        // Older records don't tell it, and an order may still come that is paid late.
        if (User.EndlessTreasureBought == 0)
            User.EndlessTreasureBought = History.LastOrDefault(Packages.Contains);
        if (User.EndlessTreasureGifts is null)
            FindGifts();
        // Nobody could walk past a step that the store no longer sells.
        if (User.EndlessTreasureSteps?.Exists(step => !IsFree(step) && !Packages.Exists(package => $"{package}" == step.ProductId)) == true)
            User.EndlessTreasureSteps = null;
        if (!Turn.IsGoodbyeDue)
            LoadEndlessTreasureData();
    }

    public override void Process()
    {
        if (!IsUnderWay && !Turn.IsGoodbyeDue)
            LoadEndlessTreasureData();
    }

    public string? GetIconView(FeatureIconPosition place) =>
        place != FeatureIconPosition.HomeLeft || !IsActive ? null
        : IsFashionActive ? "FashionTreasureIcon"
        : "EndlessTreasureIcon";

    /// <summary>Each trail opens by itself once, while the next step is free, and whenever a step was paid for while it was closed.</summary>
    public PopupRequest? GetPopup() =>
        !IsActive ? null
        : _taken != null ? PopupRequest.For<EndlessTreasureUIController>(PopupPriority.Hers, ShowTaken, PopupView)
        : User.EndlessTreasureShownCycle != CycleEnd && !PopupManager.IsSeenToday<EndlessTreasureUIController>() && HasFreePackage()
            ? PopupRequest.For<EndlessTreasureUIController>(PopupPriority.Offer, Introduce, PopupView) with
            {
                Order = 2,
            }
        : null;

    public bool HasFreePackage() => IsFree(GetStep(0));

    /// <summary>The first package that the player has yet to buy; at the end the dearest.</summary>
    public static ShopBasePackage? GetTargetPackage()
    {
        var packages = IAPController.GetIAPConfig().GetEndlessPackages();
        return packages.Find(package => !History.Contains(package.ID)) ?? packages.LastOrDefault();
    }

    /// <summary>None beyond the end of a trail that has one.</summary>
    /// <param name="ahead">Counted from the open step.</param>
    public EndlessTreasureOfferData? GetStep(int ahead) =>
        ahead < Gifts.Count ? Gifts[ahead]
        : EndlessIndex + ahead is var place && place >= Layout.Steps.Count && Layout.IsFreeForEver(Config.ResetStepAtInit) ? null
        : Layout.StepAt(ActiveEndlessTreasureOfferDataList, place, Config.ResetStepAtInit);

    /// <summary>Takes the open step, if it is free.</summary>
    public GrantedRewards Claim()
    {
        var step = GetStep(0);
        if (Gifts.Count > 0)
            Gifts.RemoveAt(0);
        else if (!IsFree(step))
            return new([]);
        UpdateEndlessIndexes();
        EventBus<ReportEvent.EndlessOfferClaim>.Raise(new(EndlessIndex, 1, Trigger, CurrentGame.Player!));
        return step.Pay(Trigger);
    }

    public GrantedRewards Settle()
    {
        List<GrantedRewards> gifts = [];
        while (Gifts.Count > 0)
            gifts.Add(Claim());
        LoadEndlessTreasureData();
        return GrantedRewards.Join(gifts);
    }

    /// <summary>What a package holds: the trail's next step of that name, else the one that the configuration knows.</summary>
    public EndlessTreasureOfferData? FindStep(int package) =>
        new[] { GetStep(0) }
            .Concat(ActiveEndlessTreasureOfferDataList)
            .Concat(Config.EndlessOfferDataList!)
            .Concat(Config.FashionOfferDataList!)
            .FirstOrDefault(step => step?.ProductId == $"{package}");

    /// <summary>What the open step leads to, up to the next that has a price.</summary>
    internal IEnumerable<EndlessTreasureOfferData> GetGiftsBehind() =>
        Enumerable.Range(1, Layout.Steps.Count).Select(GetStep).OfType<EndlessTreasureOfferData>().TakeWhile(IsFree);

    /// <summary>Whether this package is what the open step sells.</summary>
    internal bool IsOpen(int package) => GetStep(0)?.ProductId == $"{package}";

    /// <summary>An order that arrives late moves nobody who has walked on since, or walks another trail by now.</summary>
    internal bool IsAwaited(PendingPurchase slip) => (slip.Turn, slip.Step) == (CycleEnd, EndlessIndex) && IsOpen(slip.PackageID);

    internal void Book(int package)
    {
        var step = GetStep(0);
        (User.EndlessTreasureGifts, User.EndlessTreasureGiftsEnd) = ([.. GetGiftsBehind()], CycleEnd);
        User.EndlessTreasureBought = package;
        UpdateEndlessIndexes();
        if (!PopupManager.IsPopupActive<EndlessTreasureUIController>())
            _taken = step;
        EventBus<ReportEvent.EndlessOfferClaim>.Raise(new(EndlessIndex, 0, Trigger, CurrentGame.Player!));
    }

    /// <summary>A new cycle begins the trail anew, once: a clock that goes to and fro finds each trail as it was left.</summary>
    internal void LoadEndlessTreasureData()
    {
        var (end, isFashion) = IsUnderWay ? (CycleEnd, IsFashionActive) : GetNextCyclePhase(Now, Config.StartTimeMs, Config.DurationMs);
        if (end != CycleEnd)
        {
            // Her gifts go with her, and she has passed them when she returns. The other layout's place is 0.
            User.EndlessTreasureLeft[CycleEnd] = Gifts.Count + User.EndlessTreasureIndex + User.EndlessTreasureFashionIndex;
            // Before the first cycle there is none.
            User.EndlessTreasureCycleStart = Math.Max(Config.StartTimeMs, end - Config.DurationMs);
            (User.EndlessTreasureCycleEnd, User.IsEndlessTreasureFashion) = (end, isFashion);
            (User.EndlessTreasureIndex, User.EndlessTreasureFashionIndex, User.EndlessTreasureSteps) = (0, 0, null);
            EndlessIndex = User.EndlessTreasureLeft.GetValueOrDefault(CycleEnd) - Gifts.Count;
            ShopHandler.ForgetOldPeriods(User.EndlessTreasureLeft, CycleEnd);
            SaveBoard();
        }

        _trail = null;
    }

    /// <summary>Older records know only the end of their cycle.</summary>
    private void FindFirstTurn()
    {
        User.EndlessTreasureCycleStart = CycleEnd - Config.DurationMs;
        User.IsEndlessTreasureFashion =
            User.EndlessTreasureFashionIndex > 0
            || (User.EndlessTreasureIndex == 0 && GetNextCyclePhase(CycleEnd, Config.StartTimeMs, Config.DurationMs).IsOdd);
    }

    /// <summary>Older records know only her place. What she has bought may have gone from the shop with the update.</summary>
    private void FindGifts()
    {
        if (!Config.ResetStepAtInit)
            _trail = Layout.GetEndlessOfferDataList(EndlessIndex, [.. Packages, User.EndlessTreasureBought], History);
        var hasBought = ActiveEndlessTreasureOfferDataList.Take(EndlessIndex).Any(step => !IsFree(step));
        User.EndlessTreasureGifts = hasBought && HasFreePackage() ? [GetStep(0)!, .. GetGiftsBehind()] : [];
        (User.EndlessTreasureGiftsEnd, _trail) = (CycleEnd, null);
    }

    private void Introduce(EndlessTreasureUIController popup)
    {
        User.EndlessTreasureShownCycle = CycleEnd;
        popup.Initialize();
    }

    /// <summary>The player sees herself take it.</summary>
    private void ShowTaken(EndlessTreasureUIController popup)
    {
        (var taken, _taken) = (_taken, null);
        popup.Initialize(taken);
    }

    private static bool IsFree(EndlessTreasureOfferData? step) => step?.ProductId == EndlessLayout.FreePackageID;

    private void UpdateEndlessIndexes()
    {
        User.EndlessTreasureSteps ??= [.. Layout.Steps];
        EndlessIndex = Layout.Advance(EndlessIndex, Packages, History, Config.ResetStepAtInit);
    }
}
