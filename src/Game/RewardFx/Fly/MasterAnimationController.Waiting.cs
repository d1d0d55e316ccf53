/*
 * Keeps rewards in a list sorted by tier and turn until a caller releases them by one of two
 * routes. AnimateWaitingRewards takes one tier off the front, sends each prize to its counter or
 * button, and calls itself again when that tier has landed, until the list is empty and the
 * collected callbacks run. InitializeRewardAnimationsFromWaitingData instead converts the whole
 * list to reward data and hands it to the ordinary set flight. Both routes share the input hold
 * and the animating state with the rest of the class.
 */
using MainRunTimeData = RibbonRoom.AnimatedRewardItemRunTimeData.MainRewardAnimationsRunTimeData;

namespace RibbonRoom;

// Rewards granted under a popup wait here, merged by kind, and fly tier by tier when it closes.
public sealed partial class MasterAnimationController
{
    private const int LargestLayout = 7;

    /// <summary>
    /// Stays sorted by TurnOf, with one entry per kind, id and level; taking a tier off the front
    /// depends on that.
    /// </summary>
    private readonly List<Prize> _waiting = [];
    private Action? _waitingCallback;
    /// <summary>
    /// True while a tier from this list is in the air, so that only one chain of tiers runs at a
    /// time.
    /// </summary>
    private bool _releasing;

    public void AddToWaiting(params IEnumerable<Prize> prizes)
    {
        foreach (var prize in prizes)
        {
            int known = _waiting.FindIndex(entry => (entry.Kind, entry.Id, entry.Level) == (prize.Kind, prize.Id, prize.Level));
            // A merged prize keeps its place. A new one goes behind all entries whose turn is not
            // later: with a gem (1, 2) and an item (2, 2) waiting, a booster (2, 1) counts one
            // such entry and lands at index 1, between them.
            if (known >= 0)
                _waiting[known] = prize with { Amount = prize.Amount + _waiting[known].Amount };
            else if (prize.Kind != GameRewardType.None)
                _waiting.Insert(_waiting.Count(entry => TurnOf(entry).CompareTo(TurnOf(prize)) <= 0), prize);
        }
    }

    /// <summary>Flies the whole waiting list as one ordinary set of rewards.</summary>
    public void InitializeRewardAnimationsFromWaitingData(MainRunTimeData mainRunTimeData)
    {
        var board = _boardData ?? MasterController.Instance!.MainBoardData;
        var rewards = _waiting.ConvertAll(entry =>
            entry.Kind switch
            {
                GameRewardType.Collectable => RewardData.GetCollectableRewardData(board, entry.Id, entry.Amount),
                GameRewardType.Booster => RewardData.GetBoosterRewardData(entry.Id, entry.Amount),
                GameRewardType.Item => RewardData.GetItemRewardData(
                    board,
                    entry.Id,
                    entry.Level,
                    entry.Amount,
                    forceAsItem: mainRunTimeData.isForceAsItem
                ),
                _ => new RewardData(unlimitedEnergy: true),
            }
        );
        // Marked before the hand-over, because RewardSet reads Last for its sorting and for
        // HasLast.
        if (rewards.Count > 0)
            rewards[^1].Last = true;
        _waiting.Clear();
        InitializeRewardAnimations(mainRunTimeData with { rewardDataList = rewards });
    }

    /// <summary>Releases the first tier of the waiting list; the callback runs when the whole list has landed.</summary>
    /// <param name="mustWait">The caller goes on then, and counts on the screen as it is.</param>
    public void AnimateWaitingRewards(bool nextTier = false, Action? callback = null, bool mustWait = false)
    {
        _waitingCallback += callback;

        // The tier in the air passes on to whatever has joined the list in the meantime.
        if (_releasing)
            return;
        if (_waiting.Count == 0)
        {
            if (nextTier && _sets.Count == 0)
                _hold?.Dispose();
            // The field is emptied before the call, so a callback that starts another release is
            // not run a second time by it.
            _animating = false;
            (callback, _waitingCallback) = (_waitingCallback, null);
            callback?.Invoke();
            return;
        }

        // Later tiers come here with mustWait false, but Watch carries over an earlier hold that
        // keeps the player waiting and has not ended.
        Watch(mustWait);
        _animating = _releasing = true;
        var tier = _waiting.FindAll(entry => TurnOf(entry).Tier == TurnOf(_waiting[0]).Tier);
        _waiting.RemoveRange(0, tier.Count);
        var landings = new Landings(() =>
        {
            // Cleared first, or the call below would return at the guard and the next tier would
            // never leave.
            _releasing = false;
            AnimateWaitingRewards(nextTier: true);
        });

        float delay = nextTier ? AnimationData.RewardTierInterval : 0;
        for (int i = 0; i < tier.Count; i++, delay += AnimationData.RewardSortingInterval)
        {
            bool isCurrency = tier[i].Kind == GameRewardType.Collectable;
            var position = InAnimationArea(
                tier.Count > LargestLayout ? RewardLayouts.Crowded(i) : AnimationHelper.GetPositionByTier(tier.Count, i, 0, isCurrency)
            );
            if (isCurrency)
                FlyWaitingCurrency(tier[i], position, delay, landings);
            else
                FlyWaitingObject(tier[i], position, delay, landings);
        }

        landings.Launched();
    }

    /// <summary>Prizes of the same tier fly together.</summary>
    private static (int Tier, int Order) TurnOf(Prize prize) =>
        prize.Kind switch
        {
            GameRewardType.Collectable => (1, prize.Id == (int)CollectableType.Gem ? 2 : 1),
            GameRewardType.Booster => (2, 1),
            GameRewardType.Item => (2, 2),
            _ => (3, 1),
        };

    /// <summary>
    /// Layout places include the home screen's offset, which is taken off again: (0, 31) over an
    /// area centred on (0, 0) becomes (0, 1).
    /// </summary>
    private Vector2 InAnimationArea(Vector2 layoutPosition) =>
        layoutPosition + (AnimationArea?.WorldRect.Center ?? Vector2.Zero) - MetaScreenOffsetY;

    private void FlyWaitingCurrency(Prize prize, Vector2 position, float delay, Landings landings)
    {
        if (Pocket.Of(prize.Id) is not { } pocket)
            return;
        // Read once at launch, so pieces are credited for the screen they set out on, even if the
        // player changes it meanwhile.
        bool meta = IsMeta;
        var target = AnimationEndTargets.GetCounter(pocket, meta);
        // Without a counter or layer the full amount is credited at once, and the tier expects no
        // landing for it.
        if (!target.IsAlive() || RewardLayer.Area is not { } area)
        {
            CurrencyArrival.Credit(pocket, prize.Amount, meta);
            return;
        }

        FloatingText.Spawn(area, prize.Amount, position, delay);
        int pieces = PiecesPerCurrency;
        for (int piece = 0; piece < pieces; piece++, delay += AnimationData.AnimatedCurrencyDelay)
        {
            // Declared inside the loop, so each landing callback keeps its own share.
            int amount = RewardLayouts.Share(prize.Amount, pieces, piece);
            bool last = piece == pieces - 1;
            Flier
                .Create<AnimatedRewardCurrency>(area, position, landings.Expect())
                .Initialize(pocket, amount, target!, delay, () =>
                {
                    CurrencyArrival.Credit(pocket, amount, meta);
                    SoundRaiser.Raise(CurrencyArrival.SoundOf(pocket.Currency));
                    if (last)
                        CurrencyArrival.AnnounceLastPiece(pocket.Currency, meta);
                });
        }
    }

    private void FlyWaitingObject(Prize prize, Vector2 position, float delay, Landings landings)
    {
        var targets = AnimationEndTargets;
        // The order of the arms matters: unlimited energy goes to the energy counter on either
        // screen, and only then does the home screen send everything else to the play button.
        var target = prize.Kind switch
        {
            GameRewardType.UnlimitedEnergy => targets.GetCounter(CollectableType.Energy, IsMeta),
            _ when IsMeta => targets.PlayButton,
            GameRewardType.Booster => targets.GetBoosterTarget(prize.Id),
            _ => targets.GameplayActiveRewards,
        };

        if (!target.IsAlive() || RewardLayer.Area is not { } area)
            Arrive();
        else
            Flier.Create<AnimatedRewardBooster>(area, position, landings.Expect()).Initialize(prize, target!, delay, Arrive);

        // Runs on landing, or immediately when nothing can fly.
        void Arrive()
        {
            if (prize.Kind == GameRewardType.UnlimitedEnergy)
            {
                targets.Nudge(target);
                EventBus<MetaEvent.UnlimitedEnergyAnimationFinished>.Raise(new());
                return;
            }

            Live.Home?.SquashPlayButton();
            SoundRaiser.Raise(SoundController.Sounds.MetaPurchaseArrival);
            EventBus<BoardEvent.RewardBoosterArrived>.Raise(new(0, UpdateAll: true));
            EventBusRaiser.RewardAreaUIUpdate();
        }
    }
}
