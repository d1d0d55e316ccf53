using MainRunTimeData = VevazAzovaz.RewardFx.AnimatedRewardItemRunTimeData.MainRewardAnimationsRunTimeData;

namespace VevazAzovaz.RewardFx;

// Rewards granted under a popup wait here, merged by kind, and fly tier by tier when it closes.
public sealed partial class MasterAnimationController
{
    private const int LargestLayout = 7;

    private readonly List<AnimatedRewardParameters> _animatedRewardParametersList = [];
    private Action? _waitingCallback;
    private bool _releasing;

    public void AddCollectableToWaitingAnimationList(int id, int quantity) =>
        Waiting(new AnimatedCurrencyParameters(id, 0), entry => entry.Id == id).Quantity += quantity;

    public void AddBoosterToWaitingAnimationList(int id, int quantity) =>
        Waiting(new AnimatedGameplayBoosterParameters(id, 0), entry => entry.Id == id).Quantity += quantity;

    public void AddItemToWaitingAnimationList(int id, int level, int quantity) =>
        Waiting(new AnimatedItemParameters(id, level, 0), entry => entry.Id == id && entry.Level == level).Quantity += quantity;

    public void AddUnlimitedEnergyToWaitingAnimationList(long seconds) =>
        Waiting(new AnimatedUnlimitedEnergyParameters(0), _ => true).Seconds += seconds;

    public void AddItemsToWaitingAnimationList(IEnumerable<IEpisodeReward?> episodeRewards)
    {
        foreach (var reward in episodeRewards)
        {
            switch (reward)
            {
                case GameplayBoosterEpisodeReward booster:
                    AddBoosterToWaitingAnimationList(booster.Id, booster.Quantity);
                    break;
                case UnlimitedEnergyReward unlimited:
                    AddUnlimitedEnergyToWaitingAnimationList(unlimited.Seconds);
                    break;
                case CurrencyEpisodeReward currency:
                    AddCollectableToWaitingAnimationList(currency.Id, currency.Quantity);
                    break;
                case ItemEpisodeReward item:
                    AddItemToWaitingAnimationList(item.Id, item.Level, item.Quantity);
                    break;
            }
        }
    }

    /// <summary>They were paid to a player who is gone.</summary>
    public void ForgetWaitingRewards()
    {
        _animatedRewardParametersList.Clear();
        _waitingCallback = null;
    }

    /// <summary>Flies the whole waiting list as one ordinary set of rewards.</summary>
    public void InitializeRewardAnimationsFromWaitingData(MainRunTimeData mainRunTimeData)
    {
        var board = _boardData ?? MasterController.Instance!.MainBoardData;
        var rewards = _animatedRewardParametersList.ConvertAll(entry =>
            entry switch
            {
                AnimatedCurrencyParameters currency => RewardData.GetCollectableRewardData(board, currency.Id, 1, entry.Quantity, false),
                AnimatedGameplayBoosterParameters booster => RewardData.GetBoosterRewardData(booster.Id, entry.Quantity, false),
                AnimatedItemParameters item => RewardData.GetItemRewardData(
                    board,
                    item.Id,
                    item.Level,
                    entry.Quantity,
                    false,
                    mainRunTimeData.isForceAsItem
                ),
                _ => new RewardData(true),
            }
        );
        if (rewards.Count > 0)
            rewards[^1].Last = true;
        _animatedRewardParametersList.Clear();
        InitializeRewardAnimations(mainRunTimeData with { rewardDataList = rewards });
    }

    /// <summary>Releases the first tier of the waiting list; the callback runs when the whole list has landed.</summary>
    public void AnimateWaitingRewards(bool nextTier = false, Action? callback = null, int customPosition = 0)
    {
        _waitingCallback += callback;

        // The tier in the air passes on to whatever has joined the list in the meantime.
        if (_releasing)
            return;
        if (_animatedRewardParametersList.Count == 0)
        {
            if (nextTier && _sets.Count == 0)
                _hold?.Dispose();
            _animating = false;
            (callback, _waitingCallback) = (_waitingCallback, null);
            callback?.Invoke();
            return;
        }

        ScreenInput.Hold(ref _hold, this);
        _animating = _releasing = true;
        var tier = _animatedRewardParametersList.FindAll(entry => entry.Tier == _animatedRewardParametersList[0].Tier);
        _animatedRewardParametersList.RemoveRange(0, tier.Count);
        var landings = new Landings(() =>
        {
            _releasing = false;
            AnimateWaitingRewards(true, null, 0);
        });

        float delay = nextTier ? AnimationData.RewardTierInterval : 0;
        for (int i = 0; i < tier.Count; i++, delay += AnimationData.RewardSortingInterval)
        {
            var position = InAnimationArea(
                tier.Count > LargestLayout
                    ? RewardLayouts.Crowded(i)
                    : AnimationHelper.GetPositionByTier(tier.Count, i, customPosition, tier[i].Tier == 1)
            );
            if (tier[i] is AnimatedCurrencyParameters currency)
                FlyWaitingCurrency(currency, position, delay, landings);
            else
                FlyWaitingObject(tier[i], position, delay, landings);
        }

        landings.Launched();
    }

    private T Waiting<T>(T empty, Func<T, bool> isSame)
        where T : AnimatedRewardParameters
    {
        if (_animatedRewardParametersList.OfType<T>().FirstOrDefault(isSame) is { } known)
            return known;
        _animatedRewardParametersList.Insert(_animatedRewardParametersList.Count(entry => empty.CompareTo(entry) > 0), empty);
        return empty;
    }

    private Vector2 InAnimationArea(Vector2 layoutPosition) =>
        layoutPosition + (AnimationArea?.WorldRect.Center ?? Vector2.Zero) - MetaScreenOffsetY;

    private void FlyWaitingCurrency(AnimatedCurrencyParameters entry, Vector2 position, float delay, Landings landings)
    {
        if (Pocket.Of(entry.Id) is not { } pocket)
            return;
        bool meta = IsMeta;
        var target = AnimationEndTargets.GetCounter(pocket, meta);
        if (!target.IsAlive() || RewardLayer.Area is not { } area)
        {
            CurrencyArrival.Credit(pocket, entry.Quantity, meta);
            return;
        }

        FloatingText.Spawn(area, entry.Quantity, position, delay);
        int pieces = PiecesPerCurrency;
        for (int piece = 0; piece < pieces; piece++, delay += AnimationData.AnimatedCurrencyDelay)
        {
            int amount = RewardLayouts.Share(entry.Quantity, pieces, piece);
            bool last = piece == pieces - 1;
            Flier
                .Create<AnimatedRewardCurrency>(area, position, landings.Expect())
                .Initialize(pocket, amount, target!, delay, () =>
                {
                    CurrencyArrival.Credit(pocket, amount, meta);
                    SoundHapticRaiser.Raise(CurrencyArrival.SoundOf(pocket.Currency));
                    if (last)
                        CurrencyArrival.AnnounceLastPiece(pocket.Currency, meta);
                });
        }
    }

    private void FlyWaitingObject(AnimatedRewardParameters entry, Vector2 position, float delay, Landings landings)
    {
        var targets = AnimationEndTargets;
        var (face, target) = entry switch
        {
            AnimatedGameplayBoosterParameters booster => (
                RewardFace.Booster(booster.Id, entry.Quantity),
                IsMeta ? targets.PlayButton : targets.GetBoosterTarget(booster.Id)
            ),
            AnimatedItemParameters item => (
                RewardFace.Item(item.Id, item.Level, entry.Quantity),
                IsMeta ? targets.PlayButton : targets.GameplayActiveRewards
            ),
            _ => (
                RewardFace.UnlimitedEnergy(((AnimatedUnlimitedEnergyParameters)entry).Seconds),
                targets.GetCounter(CollectableType.Energy, IsMeta)
            ),
        };

        if (!target.IsAlive() || RewardLayer.Area is not { } area)
            Arrive();
        else
            Flier.Create<AnimatedRewardBooster>(area, position, landings.Expect()).Initialize(face, target!, delay, Arrive);

        void Arrive()
        {
            if (entry is AnimatedUnlimitedEnergyParameters)
            {
                targets.Nudge(target);
                EventBus<MetaEvent.UnlimitedEnergyAnimationFinished>.Raise(new());
                return;
            }

            EventBus<MetaEvent.AnimatePlayButton>.Raise(new());
            SoundHapticRaiser.Raise(SoundController.Sounds.MetaPurchaseArrival);
            EventBus<BoardEvent.RewardBoosterArrived>.Raise(new(0, true));
            EventBusRaiser.RewardAreaUIUpdate();
        }
    }
}
