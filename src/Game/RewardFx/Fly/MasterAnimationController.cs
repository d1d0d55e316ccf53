using MainRunTimeData = RibbonRoom.AnimatedRewardItemRunTimeData.MainRewardAnimationsRunTimeData;

namespace RibbonRoom;

/// <summary>Shows every granted reward as a flight to the place where it is kept, one tier after the other.</summary>
public sealed partial class MasterAnimationController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<CameraEvent.CameraChangedRequest>
{
    /// <summary>Layouts are written for the home screen, which lies this far above the board.</summary>
    public static readonly Vector2 MetaScreenOffsetY = new(0, 30);

    private readonly List<RewardSet> _sets = [];
    private BoardData? _boardData;
    private Node? _animationArea;
    private bool _animating;

    /// <summary>One for all that flies: the last to land ends it.</summary>
    private InputHold? _hold;

    public AnimationData AnimationData { get; } = AnimationData.Load();
    public AnimationEndTargets AnimationEndTargets { get; } = new();
    public TooMuchRewardParameters TooMuchRewardParameters { get; } = new();

    public bool Animating => _animating || _sets.Count > 0;

    private static bool IsMeta => !PopupManager.IsGameplayActive;

    private Node? AnimationArea => _animationArea.IsAlive() && _animationArea!.IsActiveInTree ? _animationArea : RewardLayer.Area;

    public static MasterAnimationController Create(Node parent) =>
        new Node(nameof(MasterAnimationController), parent).Add<MasterAnimationController>();

    public void SetAnimationArea(Node? animationArea) => _animationArea = animationArea;

    public void SetBoardData(BoardData boardData) => _boardData = boardData;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        SetBoardData(e.BoardData);

        // Whatever was in the air went with the scene before.
        foreach (var reward in _sets.SelectMany(set => set.Waiting).Where(reward => reward.Tier == 1))
            if (Pocket.Of(reward.Id) is { } pocket)
                Live.Counters?.Lose(pocket, reward.Count);
        _sets.Clear();
        _animating = _releasing = false;
        _hold?.Dispose();
    }

    public void InitializePurchaseRewardAnimations(MainRunTimeData mainRunTimeData)
    {
        EventBus<BoardEvent.UpdateScrollableUI>.Raise(new());
        if (!mainRunTimeData.PreventFocusToRewardArea)
            EventBus<TaskEvent.FocusScrollableItem>.Raise(new());
        InitializeRewardAnimations(mainRunTimeData);
    }

    /// <summary>Flies a set of rewards while the player watches. Its end always comes, also when nothing can fly.</summary>
    public void InitializeRewardAnimations(MainRunTimeData mainRunTimeData)
    {
        Watch(mustWait: mainRunTimeData.singleRunTimeData is { isGoingLevelUp: true } or { isPrizeWheel: true });
        var set = new RewardSet(mainRunTimeData);
        _sets.Add(set);
        FlyTier(set, delay: 0);
    }

    /// <summary>What was in the air when the player left is there at once; what has yet to take off does so on the screen she went to.</summary>
    public void OnEvent(CameraEvent.CameraChangedRequest e) => Flier.LandAll();

    protected override void UpdateTick() => WatchCounters();

    /// <summary>
    /// Whatever flies is in the record already, so the player may go on: except over a popup that comes back behind it, where a lesson
    /// follows, and where whoever sent it off goes on when it has landed.
    /// </summary>
    private void Watch(bool mustWait)
    {
        using var before = _hold;
        mustWait |= before is { HasEnded: false, LetsPlay: false } || PopupManager.IsAnyPopupActive() || Lessons.AreWaiting;
        _hold = mustWait ? ScreenInput.Hold(this) : ScreenInput.Show(this);
    }

    private void FlyTier(RewardSet set, float delay)
    {
        var tier = set.TakeTier();
        var landings = new Landings(() => OnTierLanded(set));
        var flight = set.Request.singleRunTimeData;
        flight.boardData = _boardData;
        flight.meta = IsMeta;
        flight.count = tier.Count;
        if (tier.Count > 0)
            flight.locationHandler?.AddMacroLocation();

        for (int i = 1; i <= tier.Count; i++)
        {
            var reward = tier[i - 1];
            flight.rewardData = reward;
            flight.i = i;
            flight.delay = delay;
            flight.last = reward.Last;
            flight.lastInTier = i == tier.Count;
            flight.waitingAnimations = !flight.lastInTier || set.Waiting.Count > 0;
            if (reward.Last)
                LogManager.Log($"MasterAnimationController last item id: {reward.Id} level: {reward.Level}");

            if (reward.Tier == 1)
                ProcessCollectableAnimation(flight, set.Request.packageID, landings);
            else
                ProcessNonCollectableAnimation(flight, landings);
            delay += (reward.Tier == 2 ? _boardData?.CustomAnimationSortingIntervalTier2 : _boardData?.AnimationSortingInterval) ?? 0;
        }

        // The scattered pieces of all currencies leave together, once the last has appeared.
        if (tier is [{ Tier: 1 }, ..])
            ReleaseScatteredPieces(delay).Forget();
        landings.Launched();
    }

    private async Task ReleaseScatteredPieces(float delay)
    {
        await Async.Delay(delay + AnimationData.ScatterTime, Life);
        EventBus<BoardEvent.MoveDispersedItems>.Raise(new());
    }

    private void OnTierLanded(RewardSet set)
    {
        if (!_sets.Contains(set))
            return;
        if (set.Waiting.Count > 0)
        {
            FlyTier(set, _boardData?.AnimationTierInterval ?? 0);
            return;
        }

        _sets.Remove(set);
        EndSet(set);
    }

    /// <summary>One request, with the tiers that have not flown yet.</summary>
    private sealed class RewardSet
    {
        public RewardSet(MainRunTimeData request)
        {
            Request = request;
            Waiting = [.. (request.rewardDataList ?? []).OrderBy(reward => (reward.Tier, reward.SortingOrder, reward.Last, reward.Id))];
            HasLast = Waiting.Exists(reward => reward.Last);
        }

        public MainRunTimeData Request { get; }
        public List<RewardData> Waiting { get; }
        public bool HasLast { get; }

        public List<RewardData> TakeTier()
        {
            var tier = Waiting.FindAll(reward => reward.Tier == Waiting[0].Tier);
            Waiting.RemoveRange(0, tier.Count);
            return tier;
        }
    }
}
