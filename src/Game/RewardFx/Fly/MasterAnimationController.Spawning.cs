/*
 * Turns each reward of a tier into flying objects. The Process methods receive a flight by value,
 * find its target and start position, and create fliers whose landing callback comes from
 * landings.Expect. If the target or the reward layer is missing, they do at once what keeps the
 * game state current and expect no landing, so the tier does not wait for a flier that was never
 * created. Unlimited energy takes its own path, and its duration is collected in
 * _unshownUnlimitedEnergyMs until its animation has finished.
 */
using Flight = RibbonRoom.AnimatedRewardItemRunTimeData.SingleAnimatedRewardRunTimeData;

namespace RibbonRoom;

// Where each reward of a tier starts, which object carries it, and to which target.
public sealed partial class MasterAnimationController : IEventReceiver<MetaEvent.UnlimitedEnergyAnimationFinished>
{
    private const float PieceInterval = 0.02f;

    /// <summary>Unlimited energy that was granted but not shown yet; its reward record does not carry the duration.</summary>
    private long _unshownUnlimitedEnergyMs;

    private static MetaData? MetaData => MasterController.Instance?.MainBoardData.MetaData;

    /// <summary>
    /// At least 1 even without MetaData or with a count of 0, so the piece loop creates a flier and
    /// marks a last piece.
    /// </summary>
    private static int PiecesPerCurrency => Math.Max(1, MetaData?.ShopPurchaseAnimatedGemCount ?? 1);

    /// <summary>
    /// Grants add up until they are shown: 60000 and then 30000 are shown as 90000.
    /// </summary>
    public void ExpectUnlimitedEnergy(long milliseconds) => _unshownUnlimitedEnergyMs += milliseconds;

    public void OnEvent(MetaEvent.UnlimitedEnergyAnimationFinished e)
    {
        // Cleared so that the next grant does not show this duration again.
        _unshownUnlimitedEnergyMs = 0;
        MasterController.Instance?.ResumeUnlimitedEnergy();
    }

    /// <summary>
    /// Layout positions are meant for the home screen; on the board they are shifted by the offset
    /// between the screens.
    /// </summary>
    private static Vector2 OnScreen(Vector2 layoutPosition, bool meta) => meta ? layoutPosition : layoutPosition - MetaScreenOffsetY;

    private void ProcessCollectableAnimation(Flight flight, string? packageId, Landings landings)
    {
        var reward = flight.rewardData;
        if (Pocket.Of(reward.Id) is not { } pocket)
            return;
        flight.target = AnimationEndTargets.GetCounter(pocket, flight.meta);
        // Without a flight the whole amount is credited at once, so the counter still rises.
        if (!flight.target.IsAlive() || RewardLayer.Area is not { } area || _boardData is null)
        {
            CurrencyArrival.Credit(pocket, reward.Count, flight.meta, flight.isGoingLevelUp);
            return;
        }

        var position = OnScreen(RewardLayouts.Collectable(flight.count, flight.i), flight.meta);
        // One text shows the whole amount, while the pieces below carry only shares of it.
        FloatingText.Spawn(area, reward.Count, position, flight.delay);
        flight.bundle |= MetaData?.GetPackageFromID(packageId)?.IsBundleOrDailyBundlePackage() == true;

        int pieces = PiecesPerCurrency;
        for (int piece = 0; piece < pieces; piece++)
        {
            flight.amount = RewardLayouts.Share(reward.Count, pieces, piece);
            flight.lastCollectable = piece == pieces - 1;
            Flier
                .Create<AnimatedRewardItem>(area, position, landings.Expect())
                .InitializeCollectableAnimation(flight, pocket, piece * AnimationData.AnimatedCurrencyDelay);
            // Each piece got its own copy of the flight, so this delays only the following ones:
            // from 0.5 the pieces get 0.5, 0.52, 0.54.
            flight.delay += PieceInterval;
        }
    }

    private void ProcessNonCollectableAnimation(Flight flight, Landings landings)
    {
        var reward = flight.rewardData;
        // Tested before the level, which would otherwise sort this reward among boosters or items.
        if (reward.UnlimitedEnergy)
        {
            FlyUnlimitedEnergy(flight, landings);
            return;
        }

        // Level 0 marks a booster; a reward of level 3, say, is an item.
        bool isBooster = reward.Level == 0;
        // ItemTarget takes the flight by reference because it may set isExtraTaskItem, which the
        // flier reads from the flight it is given.
        flight.target = isBooster ? BoosterTarget(flight) : ItemTarget(ref flight);
        if (!flight.target.IsAlive() || RewardLayer.Area is not { } area || _boardData is null)
        {
            // Nothing will land, so the refresh that shows the reward is raised here.
            if (isBooster)
                EventBus<BoardEvent.RewardBoosterArrived>.Raise(new(reward.Id, UpdateAll: false));
            else
                EventBusRaiser.RewardAreaUIUpdate();
            return;
        }

        // Tier 2 is spread out by its size and the reward's place in it; other tiers use one fixed
        // spot.
        var place = reward.Tier == 2 ? RewardLayouts.ItemOrBooster(flight.count, flight.i) : new(0, 31);
        var flier = Flier.Create<AnimatedRewardItem>(area, OnScreen(place, flight.meta), landings.Expect());
        if (isBooster)
            flier.InitializeBoosterAnimation(flight);
        else
            flier.InitializeItemAnimation(flight);
    }

    private void FlyUnlimitedEnergy(Flight flight, Landings landings)
    {
        var target = AnimationEndTargets.GetCounter(CollectableType.Energy, flight.meta);
        if (!target.IsAlive() || RewardLayer.Area is not { } area)
        {
            // Raised although nothing flew, because its handler resumes the unlimited energy held
            // for the animation.
            EventBus<MetaEvent.UnlimitedEnergyAnimationFinished>.Raise(new());
            return;
        }

        // The stored duration is used only if ExpectUnlimitedEnergy has announced nothing.
        long granted = Live.Player?.User.UnlimitedEnergyEntity.Duration ?? 0;
        Flier
            .Create<AnimatedUnlimitedEnergy>(area, OnScreen(new(0, 31), flight.meta), landings.Expect())
            .Animate(target!, _unshownUnlimitedEnergyMs > 0 ? _unshownUnlimitedEnergyMs : granted, flight.delay);
    }

    private Node? ItemTarget(ref Flight flight)
    {
        int setId = flight.rewardData.Id;
        // Outside events an item belongs here by definition; an event's item does only if the
        // board knows its set.
        bool belongsHere = !flight.isEvent || _boardData?.BoardItemDictionary.ContainsKey(setId) == true;
        if (flight.meta)
            return belongsHere ? AnimationEndTargets.PlayButton : AnimationEndTargets.GameplayBackButton;
        // Comes before the belongsHere test, so event energy goes to the back button even if the
        // board lists its set.
        if (flight.isEvent && setId == (int)CollectableType.Energy)
            return AnimationEndTargets.GameplayBackButton;
        if (belongsHere)
            return AnimationEndTargets.GameplayActiveRewards;
        // Reached only by an event's item on the board whose set is unknown there; it counts as
        // extra if the board has event data.
        flight.isExtraTaskItem = _boardData?.EventData is not null;
        return AnimationEndTargets.GameplayBackButton;
    }

    private Node? BoosterTarget(Flight flight)
    {
        if (flight.meta)
            return AnimationEndTargets.PlayButton;
        // An event board that shows no boosters has no button to fly to, so the way home takes its
        // place.
        if (flight.isEvent && _boardData is { ShowBoosters: false })
            return AnimationEndTargets.GameplayBackButton;
        return AnimationEndTargets.GetBoosterTarget(flight.rewardData.Id);
    }
}
