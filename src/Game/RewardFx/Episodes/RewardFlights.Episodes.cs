namespace RibbonRoom;

// Episodes: rewards that pop out of a chest or a show and lie there for the player to see before they fly.
public sealed partial class RewardFlights
{
    private const float ChestLayoutScale = 0.86f,
        CrowdedRow = 1.2f,
        LookSeconds = 0.8f;
    private static readonly Vector2 MetaChestOrigin = new(0, -245),
        MetaChestOffset = new(0, -1);

    /// <summary>Layouts are written for the home screen, which lies this far above the board.</summary>
    public static readonly Vector2 MetaScreenOffsetY = new(0, 30);

    private Node? _animationArea;
    private List<Node> _metaEpisodeCreatedPrefabs = [];
    private double _seenFrom;

    public TooMuchRewardParameters TooMuchRewardParameters { get; } = new();

    private Node? AnimationArea => _animationArea.IsAlive() && _animationArea!.IsActiveInTree ? _animationArea : RewardLayer.Area;

    /// <summary>
    /// Whether she has had the time to see the latest rewards. Who taps on while they come has not, however much the game hurries for her.
    /// </summary>
    public bool AreEpisodesSeen => Time.RealNow >= _seenFrom;

    /// <summary>What the last task of a makeover has paid. It flies when the player sees the home screen again.</summary>
    public IReadOnlyList<RewardEntry> MakeoverPrizes { get; set; } = [];

    public void SetAnimationArea(Node? animationArea) => _animationArea = animationArea;

    /// <summary>The chest of a makeover has been tapped: what lay there makes way.</summary>
    public void SendMetaRewardsAway() => _metaEpisodeCreatedPrefabs.ForEach(reward => reward.Get<AnimatedEpisodeReward>()?.Leave());

    /// <summary>Lays out the rewards of a show around the middle of the animation area.</summary>
    public List<Node> StartEpisodeAnimations(IReadOnlyList<RewardEntry> rewards, EpisodeUIInfo episodeUIInfo)
    {
        bool isCrowded = TooMuchRewardParameters.IsTooMuchReward(rewards);
        Func<int, int, Vector2> layout =
            isCrowded ? AnimationHelper.GetEpisodeChestRewardPositionOnTooMuchReward
            : episodeUIInfo.RewardsPositionData is { } authored ? authored.GetPosition
            : AnimationHelper.GetEpisodeChestRewardPositionByTier;
        var countOffset = new Vector2(0, Math.Max(0, rewards.Count - 17) / 4);
        // The grid stands a row higher when its last row is full, which would push it into the ribbon.
        if (isCrowded && rewards.Count % 4 == 0)
            countOffset.Y += CrowdedRow;
        return Animate(rewards, episodeUIInfo, (count, index) => InAnimationArea(layout(count, index)) - countOffset);
    }

    /// <summary>The rewards of a makeover pop out on the home screen, while the player watches, and stay until its chest is tapped.</summary>
    public void StartMetaRewardsAnimations()
    {
        SetAnimationArea(RewardLayer.Area);
        _metaEpisodeCreatedPrefabs = StartChestEpisode(MakeoverPrizes, MetaChestOrigin, MetaChestOffset);
        if (_metaEpisodeCreatedPrefabs is [.., var last])
            last.Get<AnimatedEpisodeReward>()!.HoldInputUntilArrival();
    }

    /// <summary>Then the chest of the level opens that they have completed.</summary>
    public void FlyMakeoverPrizes()
    {
        GrantedRewards payment = new(MakeoverPrizes);
        MakeoverPrizes = [];
        payment.Fly(CurrentGame.Player!.User.TempLevelUpPopupInfo.Set ? MasterController.Instance.UserXPController.OpenLevelUpPopup : null);
    }

    /// <summary>Prizes pop out of a chest that opens under a popup. They stay until it closes and lets them fly.</summary>
    /// <param name="origin">Where the chest stands, as an anchored position in the animation area.</param>
    public List<Node> PourOut(GrantedRewards payment, Vector2 origin, float delay = 0)
    {
        payment.Keep();
        return StartChestEpisode(payment.Prizes, origin, Vector2.Zero, delay);
    }

    private Vector2 InAnimationArea(Vector2 layoutPosition) =>
        layoutPosition + (AnimationArea?.WorldRect.Center ?? Vector2.Zero) - MetaScreenOffsetY;

    private List<Node> StartChestEpisode(IReadOnlyList<RewardEntry> rewards, Vector2 origin, Vector2 offset, float delay = 0)
    {
        SoundRaiser.Raise(SoundController.Sounds.RewardArrival);
        return Animate(
            rewards,
            new()
            {
                CenterPosition = origin,
                ParticleLabel = ParticleLabel.Version2,
                Scale = ChestLayoutScale,
            },
            (count, index) => InAnimationArea(AnimationHelper.GetEpisodeChestRewardPositionByTier(count, index) + offset),
            delay
        );
    }

    private List<Node> Animate(IReadOnlyList<RewardEntry> rewards, EpisodeUIInfo look, Func<int, int, Vector2> place, float delay = 0)
    {
        _seenFrom = Time.RealNow + delay + LookSeconds;
        return AnimationArea is { } area
            ? new AnimatedEpisodeFactory(AnimationData, TooMuchRewardParameters).Animate(area, rewards, look, place, delay)
            : [];
    }
}
