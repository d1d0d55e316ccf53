namespace RibbonRoom;

// Episodes: rewards that pop out of a chest or a show and lie there for the player to see before they fly.
public sealed partial class RewardFlights
{
    private const float ChestRewardScale = 0.86f,
        FullLastRowOffsetY = 1.2f,
        MinDisplaySeconds = 0.8f;
    private static readonly Vector2 HomeChestPosition = new(0, -245),
        HomeChestRewardsOffset = new(0, -1);

    /// <summary>Layouts are written for the home screen, which lies this far above the board.</summary>
    public static readonly Vector2 HomeScreenOffset = new(0, 30);

    private Node? _customAnimationArea;
    private List<Node> _displayedMakeoverRewards = [];
    private double _minDisplayEndTime;

    public CrowdedDisplayOptions CrowdedDisplayOptions { get; } = new();

    private Node? AnimationArea =>
        _customAnimationArea.IsAlive() && _customAnimationArea!.IsActiveInTree ? _customAnimationArea : RewardLayer.LayerNode;

    /// <summary>
    /// Whether she has had the time to see the latest rewards. Who taps on while they come has not, however much the game hurries for her.
    /// </summary>
    public bool WereRewardsDisplayedLongEnough => Time.RealSeconds >= _minDisplayEndTime;

    /// <summary>What the last task of a makeover has paid. It flies when the player sees the home screen again.</summary>
    public IReadOnlyList<RewardEntry> PendingMakeoverRewards { get; set; } = [];

    public void SetAnimationArea(Node? animationArea) => _customAnimationArea = animationArea;

    /// <summary>The chest of a makeover has been tapped: what lay there makes way.</summary>
    public void HideMakeoverRewards() =>
        _displayedMakeoverRewards.ForEach(reward => reward.GetComponent<DisplayedReward>()?.ShrinkAndDestroy());

    /// <summary>Lays out the rewards of a show around the middle of the animation area.</summary>
    public List<Node> DisplayRewards(IReadOnlyList<RewardEntry> rewards, RewardDisplayOptions options)
    {
        bool isCrowded = CrowdedDisplayOptions.IsCrowded(rewards);
        Func<int, int, Vector2> layout =
            isCrowded ? AnimationHelper.GetRewardGridPosition
            : options.RewardsPositionData is { } authored ? authored.GetPosition
            : AnimationHelper.GetChestRewardPosition;
        var countOffset = new Vector2(0, Math.Max(0, rewards.Count - 17) / 4);
        // The grid stands a row higher when its last row is full, which would push it into the ribbon.
        if (isCrowded && rewards.Count % 4 == 0)
            countOffset.Y += FullLastRowOffsetY;
        return CreateDisplayedRewards(rewards, options, (count, index) => ConvertToWorldPosition(layout(count, index)) - countOffset);
    }

    /// <summary>The rewards of a makeover pop out on the home screen, while the player watches, and stay until its chest is tapped.</summary>
    public void DisplayMakeoverRewards()
    {
        SetAnimationArea(RewardLayer.LayerNode);
        _displayedMakeoverRewards = DisplayChestRewards(PendingMakeoverRewards, HomeChestPosition, HomeChestRewardsOffset);
        if (_displayedMakeoverRewards is [.., var last])
            last.GetComponent<DisplayedReward>()!.BlockInputUntilPoppedOut();
    }

    /// <summary>Then the chest of the level opens that they have completed.</summary>
    public void FlyMakeoverRewards()
    {
        GrantedRewards grantedRewards = new(PendingMakeoverRewards);
        PendingMakeoverRewards = [];
        bool hasLevelUpChest = CurrentGame.Player!.User.TempLevelUpPopupInfo.Set;
        grantedRewards.FlyToCounters(hasLevelUpChest ? MasterController.Instance.UserXPController.OpenLevelUpPopup : null);
    }

    /// <summary>Prizes pop out of a chest that opens under a popup. They stay until it closes and lets them fly.</summary>
    /// <param name="chestPosition">Where the chest stands, as an anchored position in the animation area.</param>
    public List<Node> QueueAndDisplayChestRewards(GrantedRewards grantedRewards, Vector2 chestPosition, float delaySeconds = 0)
    {
        grantedRewards.QueueForFlight();
        return DisplayChestRewards(grantedRewards.Rewards, chestPosition, Vector2.Zero, delaySeconds);
    }

    private Vector2 ConvertToWorldPosition(Vector2 layoutPosition) =>
        layoutPosition + (AnimationArea?.WorldRect.Center ?? Vector2.Zero) - HomeScreenOffset;

    private List<Node> DisplayChestRewards(
        IReadOnlyList<RewardEntry> rewards,
        Vector2 chestPosition,
        Vector2 rewardsOffset,
        float delaySeconds = 0
    )
    {
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
        return CreateDisplayedRewards(
            rewards,
            new()
            {
                StartPosition = chestPosition,
                ParticleLabel = ParticleLabel.Version2,
                Scale = ChestRewardScale,
            },
            (count, index) => ConvertToWorldPosition(AnimationHelper.GetChestRewardPosition(count, index) + rewardsOffset),
            delaySeconds
        );
    }

    private List<Node> CreateDisplayedRewards(
        IReadOnlyList<RewardEntry> rewards,
        RewardDisplayOptions options,
        Func<int, int, Vector2> getPosition,
        float delaySeconds = 0
    )
    {
        _minDisplayEndTime = Time.RealSeconds + delaySeconds + MinDisplaySeconds;
        return AnimationArea is { } area
            ? new DisplayedRewardFactory(AnimationData, CrowdedDisplayOptions).CreateRewards(
                area,
                rewards,
                options,
                getPosition,
                delaySeconds
            )
            : [];
    }
}
