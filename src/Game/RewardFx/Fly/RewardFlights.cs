namespace RibbonRoom;

/// <summary>Shows what was paid as a flight to the place where it is kept, one kind after the other.</summary>
public sealed partial class RewardFlights : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>
{
    private readonly List<RewardEntry> _waiting = [];

    /// <summary>Those in the air. The last to land sends off what still waits.</summary>
    private LandingCounter? _landings;
    private Action? _landed;

    /// <summary>One for all that flies: the last to land ends it.</summary>
    private InputBlock? _hold;

    public AnimationData AnimationData { get; } = AnimationData.Load();
    public AnimationEndTargets AnimationEndTargets { get; } = new();

    public bool Animating => _landings is not null;

    private static bool IsMeta => !CurrentGame.IsBoardShown;

    public static RewardFlights Create(Node parent) => new Node(nameof(RewardFlights), parent).Add<RewardFlights>();

    /// <summary>They fly with the next that do. What is on its way passes on to whatever has joined in the meantime.</summary>
    public void Keep(params IEnumerable<RewardEntry> prizes)
    {
        foreach (var prize in prizes)
        {
            int known = _waiting.FindIndex(entry => (entry.Kind, entry.Id, entry.Level) == (prize.Kind, prize.Id, prize.Level));
            if (known >= 0)
                _waiting[known] = prize with { Amount = prize.Amount + _waiting[known].Amount };
            else if (prize.Kind != GameRewardType.None)
                _waiting.Insert(_waiting.Count(entry => TurnOf(entry).CompareTo(TurnOf(prize)) <= 0), prize);
        }
    }

    /// <summary>Sends off all that was kept.</summary>
    /// <param name="landed">Runs once, when nothing is in the air any more.</param>
    /// <param name="letsPlay">False where the player has to wait for what follows.</param>
    public void Fly(Action? landed = null, bool letsPlay = true)
    {
        _landed += landed;
        if (Animating || _waiting.Count > 0)
            Watch(letsPlay);
        if (!Animating)
            FlyNextTier(delay: 0);
    }

    /// <summary>They flew over a screen that is gone.</summary>
    private void Forget()
    {
        foreach (var prize in _waiting)
            if (prize.Kind == GameRewardType.Collectable && CounterCurrency.Of(prize.Id) is { } pocket)
                CurrentGame.Counters?.Lose(pocket, prize.Amount);
        _waiting.Clear();
        (_landings, _landed, _animationArea) = (null, null, null);
        _hold?.Dispose();
    }

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (Animating)
            Forget();
    }

    protected override void UpdateTick() => WatchCounters();

    /// <summary>
    /// Whatever flies is in the record already, so the player may go on: except over a popup that comes back behind it, where a lesson
    /// follows, and where whoever sent it off goes on when it has landed.
    /// </summary>
    private void Watch(bool letsPlay)
    {
        using var before = _hold;
        letsPlay &= before is not { HasEnded: false, LetsPlay: false } && !PopupManager.IsAnyPopupActive() && !Lessons.AreWaiting;
        _hold = letsPlay ? ScreenInput.Show(this) : ScreenInput.Hold(this);
    }

    private void FlyNextTier(float delay)
    {
        if (_waiting.Count == 0)
        {
            End();
            return;
        }

        var tier = _waiting.FindAll(entry => TurnOf(entry).Tier == TurnOf(_waiting[0]).Tier);
        _waiting.RemoveRange(0, tier.Count);
        LandingCounter? landings = null;
        landings = _landings = new(() =>
        {
            // Not when they were forgotten on their way.
            if (_landings == landings)
                FlyNextTier(AnimationData.RewardTierInterval);
        });
        for (int i = 0; i < tier.Count; i++, delay += AnimationData.RewardSortingInterval)
            Launch(tier[i], RewardLayouts.PlaceOf(i, tier), delay, landings);
        landings.Launched();
    }

    /// <summary>Prizes of the same tier fly together.</summary>
    private static (int Tier, int Order) TurnOf(RewardEntry prize) =>
        prize.Kind switch
        {
            GameRewardType.Collectable => (1, prize.Id == (int)CollectableType.Gem ? 2 : 1),
            GameRewardType.Booster => (2, 1),
            GameRewardType.Item => (2, 2),
            _ => (3, 1),
        };

    private void End()
    {
        var landed = _landed;
        (_landings, _landed) = (null, null);
        _hold?.Dispose();
        PopupManager.Service.SetActiveAllPopups(true);
        EventBusRaiser.RewardAnimationStatusChange(isStart: false);
        landed?.Invoke();
    }

    private void WatchCounters()
    {
        if (MasterController.Instance is not { BoardEntity.User: { } user } master)
            return;
        bool underway =
            Animating
            || FlyingObject.Airborne > 0
            || _waiting.Count > 0
            || user.TempLevelUpPopupInfo.Set
            || master.WaitingChest is not null
            || !PlayerActivity.IsFree;
        master.TopCollectableController.Watch(underway, Time.Delta);
    }
}
