namespace RibbonRoom;

// Displays rewards before they fly to their counters. They pop out of a chest, or appear in a presentation that fills the screen.
public sealed partial class RewardFlights
{
    private const float ChestRewardScale = 0.86f,
        MinDisplaySeconds = 0.8f;
    private static readonly Vector2 MakeoverChestPosition = new(0, -245),
        MakeoverRewardsOffset = new(0, -1);

    /// <summary>
    /// The distance from the board to the home screen above it. It is subtracted from the positions of rewards, which are configured for
    /// the home screen.
    /// </summary>
    public static readonly Vector2 HomeScreenOffsetFromBoard = new(0, 30);

    private Node? _animationAreaSetByCaller;
    private List<Node> _displayedMakeoverRewards = [];
    private double _rewardsDisplayedUntilSeconds;

    public LayoutForManyRewards LayoutForManyRewards { get; } = new();

    private Node? AnimationArea =>
        _animationAreaSetByCaller.IsAlive() && _animationAreaSetByCaller!.IsActiveInTree
            ? _animationAreaSetByCaller
            : FlyingRewardsLayer.LayerNode;

    /// <summary>True if the latest rewards have been visible long enough for the player to see them.</summary>
    public bool WereRewardsDisplayedLongEnough => Time.RealSeconds >= _rewardsDisplayedUntilSeconds;

    public void SetAnimationArea(Node? animationArea) => _animationAreaSetByCaller = animationArea;

    /// <summary>Hides the displayed rewards when the player clicks the makeover chest.</summary>
    public void HideMakeoverRewards() =>
        _displayedMakeoverRewards.ForEach(reward => reward.GetComponent<PopOutReward>()?.ShrinkAndDestroy());

    /// <summary>Displays the rewards of a presentation around the center of the animation area.</summary>
    public List<Node> DisplayRewards(IReadOnlyList<RewardEntry> rewards, RewardDisplayOptions options)
    {
        bool needsGrid = LayoutForManyRewards.IsNeededFor(rewards);
        Func<int, int, Vector2> layout =
            needsGrid ? RewardPositionsAndPulse.GetPositionInRewardGrid
            : options.RewardsPositionData is { } configured ? configured.GetPosition
            : RewardPositionsAndPulse.GetRewardPositionAboveChest;
        var downwardShift = new Vector2(0, GetDownwardShift(rewards.Count));
        return CreatePopOutRewards(rewards, options, (count, index) => ConvertToWorldPosition(layout(count, index)) - downwardShift);
    }

    private static float GetDownwardShift(int rewardCount)
    {
        const int columnCount = 4;
        const int maxRowsWithoutShift = 5;
        int rowCount = (rewardCount + columnCount - 1) / columnCount;
        return Math.Max(0, rowCount - maxRowsWithoutShift);
    }

    /// <summary>Displays the makeover rewards on the home screen until the player clicks the open chest.</summary>
    public void DisplayMakeoverRewards(GrantedRewards rewards)
    {
        SetAnimationArea(FlyingRewardsLayer.LayerNode);
        _displayedMakeoverRewards = DisplayChestRewards(rewards.Rewards, MakeoverChestPosition, MakeoverRewardsOffset);
        if (_displayedMakeoverRewards is [.., var last])
            last.GetComponent<PopOutReward>()!.BlockInputUntilPoppedOut();
    }

    /// <summary>
    /// Makes the rewards of a makeover task fly to their counters. Then the level-up chest opens, if a level was completed.
    /// </summary>
    public void FlyMakeoverRewards(GrantedRewards rewards) =>
        rewards.FlyToCounters(CurrentGame.Player!.User.IsLevelUpPending() ? CurrentGame.LevelUpController!.OpenLevelUpPopup : null);

    /// <summary>Displays the rewards of a chest that opens in a popup. They fly to their counters when the popup closes.</summary>
    public List<Node> QueueAndDisplayChestRewards(GrantedRewards grantedRewards, Vector2 chestPosition, float delaySeconds = 0)
    {
        grantedRewards.QueueForFlight();
        return DisplayChestRewards(grantedRewards.Rewards, chestPosition, Vector2.Zero, delaySeconds);
    }

    private Vector2 ConvertToWorldPosition(Vector2 layoutPosition) =>
        layoutPosition + (AnimationArea?.WorldRect.Center ?? Vector2.Zero) - HomeScreenOffsetFromBoard;

    private List<Node> DisplayChestRewards(
        IReadOnlyList<RewardEntry> rewards,
        Vector2 chestPosition,
        Vector2 rewardsOffset,
        float delaySeconds = 0
    )
    {
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
        return CreatePopOutRewards(
            rewards,
            new()
            {
                StartPosition = chestPosition,
                Glow = ParticleLabel.Version2,
                Scale = ChestRewardScale,
            },
            (count, index) => ConvertToWorldPosition(RewardPositionsAndPulse.GetRewardPositionAboveChest(count, index) + rewardsOffset),
            delaySeconds
        );
    }

    private List<Node> CreatePopOutRewards(
        IReadOnlyList<RewardEntry> rewards,
        RewardDisplayOptions options,
        Func<int, int, Vector2> getPosition,
        float delaySeconds = 0
    )
    {
        _rewardsDisplayedUntilSeconds = Time.RealSeconds + delaySeconds + MinDisplaySeconds;
        return AnimationArea is { } area
            ? new PopOutRewardFactory(RewardAnimationConfig, LayoutForManyRewards).CreateRewardNodes(
                area,
                rewards,
                options,
                getPosition,
                delaySeconds
            )
            : [];
    }
}
