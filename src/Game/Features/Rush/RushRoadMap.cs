namespace RibbonRoom;

/// <summary>The map with the road, its rewards and the van.</summary>
public sealed class RushRoadMap : Component
{
    public Node RewardsParent = null!;

    /// <summary>The parent of collected rewards, in front of the van.</summary>
    public Node CollectedRewardsParent = null!;
    public RushVanView Van = null!;
    public string RewardViewName = "RushMapRewardView";

    private readonly List<(RushRoadReward Reward, float RoadFraction, RushMapRewardView View)> _uncollectedRewards = [];

    private RushRoad _shownRoad = null!;

    public void ShowRoad(RushRoad road, TravelingFigurePosition position)
    {
        _shownRoad = road;
        foreach (var reward in road.RoadRewards.Where(reward => reward.RoadPosition.CompareTo(position) > 0))
        {
            var roadFraction = road.GetRoadFractionAtPosition(reward.RoadPosition);
            var view = ViewFactory.Create<RushMapRewardView>(RewardViewName, RewardsParent);
            view.Node.Position = road.RoadCurve.GetPositionAtProgress(roadFraction);
            view.ShowReward(reward, isLast: reward == road.RoadRewards[^1]);
            _uncollectedRewards.Add((reward, roadFraction, view));
        }
        Van.PlaceOnRoad(road.RoadCurve, road.GetRoadFractionAtPosition(position));
    }

    public Task DriveVanTo(TravelingFigurePosition target, Action onEachFrame)
    {
        return Van.DriveToRoadFraction(_shownRoad.GetRoadFractionAtPosition(target), () =>
        {
            CollectRewardsPassedByVan(target);
            onEachFrame();
        });
    }

    private void CollectRewardsPassedByVan(TravelingFigurePosition target)
    {
        foreach (var (reward, roadFraction, view) in _uncollectedRewards)
        {
            var isPassed = roadFraction <= Van.RoadFraction;
            var isWithinJourney = reward.RoadPosition.CompareTo(target) <= 0;
            if (isPassed && isWithinJourney)
                view.CollectReward(CollectedRewardsParent);
        }
    }
}

/// <summary>A reward on the map, which disappears when the van reaches it.</summary>
public sealed class RushMapRewardView : Component
{
    /// <summary>The parent of a small reward's picture, which seems to float.</summary>
    public Node SmallRewardNode = null!;

    /// <summary>The case that contains the reward at the end of a step.</summary>
    public Picture StepRewardSuitcase = null!;
    public Sprite? SuitcaseSpriteAtRoadEnd;

    /// <summary>Only shown when the reward is collected.</summary>
    public Label AmountText = null!;

    private const float AmountDisplaySeconds = 0.35f;

    private bool _isCollected;

    public void ShowReward(RushRoadReward reward, bool isLast)
    {
        StepRewardSuitcase.Node.SetActive(reward.SmallReward == null);
        if (isLast)
            StepRewardSuitcase.Sprite = SuitcaseSpriteAtRoadEnd ?? StepRewardSuitcase.Sprite;
        if (reward.SmallReward is { } smallReward && smallReward.GetValidRewards() is [var first, ..])
        {
            new[] { first with { AmountText = "" } }.CreateRewardViews(SmallRewardNode);
            AmountText.Text = $"+{first.Amount}";
        }
        _ = AnimationPreset.GetByName("BubbleFloat").StartAnimation(SmallRewardNode);
    }

    public void CollectReward(Node newParent)
    {
        if (_isCollected)
            return;
        _isCollected = true;
        Node.SetParent(newParent);
        AmountText.Node.SetActive(true);
        VisualEffects.Play("HitBurst", Node.WorldPosition, Node.Parent);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
        PlayCollectAnimation().FireAndForget();
    }

    private async Task PlayCollectAnimation()
    {
        _ = Node.ScaleTo(1.35f, 0.18f).SetEase(Ease.OutBack);
        await Node.Move(Node.WorldPosition + new Vector2(0, RiseDistanceWhenCollected), 0.4f)
            .SetEase(Ease.OutCubic)
            .WaitForEnd(DestroyToken);
        await Async.Delay(AmountDisplaySeconds, DestroyToken);
        await Node.ScaleTo(0, 0.25f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        Node.SetActive(false);
    }

    private float RiseDistanceWhenCollected => 150 * Node.WorldScale.Y;
}

/// <summary>
/// The van on the road. Where the road changes its direction from left to right or back, the van turns around and drives more slowly.
/// </summary>
public sealed class RushVanView : Component
{
    private const float MinDirectionXToTurnAround = 0.25f,
        SpeedFactorWhileTurning = 0.45f,
        TiltSmoothingSpeed = 9;

    public Figure VanFigure = null!;

    public float SecondsForWholeRoad = 15;
    public float MaxTiltDegrees = 26;

    private Spline _road = null!;
    private bool _isFacingLeft;
    private double _turnAroundEndsAtGameSeconds;

    public float RoadFraction { get; private set; }

    private string ClipNameSuffix => _isFacingLeft ? "L" : "R";

    public void PlaceOnRoad(Spline road, float roadFraction)
    {
        _road = road;
        _isFacingLeft = road.GetDirectionAtProgress(roadFraction).X < 0;
        MoveToRoadFraction(roadFraction, smoothsTilt: false);
        VanFigure.PlayClip($"STOP_{ClipNameSuffix}", loop: true);
    }

    /// <param name="targetFraction">
    /// The target as a fraction of the road's length. If the van is already past it, the drive ends at once.
    /// </param>
    /// <param name="onEachFrame">Called after each movement.</param>
    public async Task DriveToRoadFraction(float targetFraction, Action onEachFrame)
    {
        VanFigure.PlayClip($"MOVE_{ClipNameSuffix}", loop: true);
        while (RoadFraction < targetFraction)
        {
            await Async.WaitForNextFrame(DestroyToken);
            var speed = Time.GameSeconds < _turnAroundEndsAtGameSeconds ? SpeedFactorWhileTurning : 1;
            MoveToRoadFraction(Math.Min(targetFraction, RoadFraction + speed * Time.DeltaSeconds / SecondsForWholeRoad), smoothsTilt: true);
            onEachFrame();
        }
        VanFigure.PlayClip($"STOP_{ClipNameSuffix}", loop: true);
    }

    private void MoveToRoadFraction(float roadFraction, bool smoothsTilt)
    {
        RoadFraction = roadFraction;
        Node.Position = _road.GetPositionAtProgress(roadFraction);
        var direction = _road.GetDirectionAtProgress(roadFraction);
        var hasRoadTurned = _isFacingLeft ? direction.X > MinDirectionXToTurnAround : direction.X < -MinDirectionXToTurnAround;
        if (hasRoadTurned)
            TurnAround();
        TiltAlongRoad(direction, smoothsTilt);
    }

    private void TiltAlongRoad(Vector2 direction, bool isSmooth)
    {
        var slope = MathF.Atan2(direction.Y, Math.Abs(direction.X)) / Maths.DegreesToRadians;
        var angle = Math.Clamp(slope, -MaxTiltDegrees, MaxTiltDegrees) * (_isFacingLeft ? -1 : 1);
        var tiltFraction = Math.Min(1, TiltSmoothingSpeed * Time.DeltaSeconds);
        Node.Rotation = isSmooth ? Maths.Lerp(Node.Rotation, angle, tiltFraction) : angle;
    }

    private void TurnAround()
    {
        _isFacingLeft = !_isFacingLeft;
        var turn = $"TURN_{ClipNameSuffix}";
        VanFigure.PlayClip(turn).PoseBlendSeconds = 0;
        VanFigure.QueueClip($"MOVE_{ClipNameSuffix}", loop: true).PoseBlendSeconds = 0;
        _turnAroundEndsAtGameSeconds = Time.GameSeconds + VanFigure.GetClipDuration(turn);
    }
}
