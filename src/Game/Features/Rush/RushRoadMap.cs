namespace RibbonRoom;

/// <summary>The map with the road, its rewards and the van.</summary>
public sealed class RushRoadMap : Component
{
    public Node RewardsParent = null!;

    /// <summary>The parent of collected rewards, in front of the van.</summary>
    public Node CollectedRewardsParent = null!;
    public RushVan Van = null!;
    public string RewardViewName = "RushMapReward";

    private readonly List<(RoadReward Reward, float RoadFraction, RushMapReward View)> _uncollectedRewards = [];

    private RushRoad _road = null!;

    public void ShowRoad(RushRoad road, TravelPosition position)
    {
        _road = road;
        foreach (var reward in road.RoadRewards.Where(reward => reward.RoadPosition.CompareTo(position) > 0))
        {
            var roadFraction = road.GetRoadFraction(reward.RoadPosition);
            var view = ViewFactory.Create<RushMapReward>(RewardViewName, RewardsParent);
            view.Node.Position = road.RoadCurve.GetPosition(roadFraction);
            view.ShowReward(reward, isLast: reward == road.RoadRewards[^1]);
            _uncollectedRewards.Add((reward, roadFraction, view));
        }
        Van.PlaceOnRoad(road.RoadCurve, road.GetRoadFraction(position));
    }

    public Task DriveVanTo(TravelPosition target, Action onMoved)
    {
        return Van.DriveToRoadFraction(_road.GetRoadFraction(target), () =>
        {
            CollectPassedRewards(target);
            onMoved();
        });
    }

    private void CollectPassedRewards(TravelPosition target)
    {
        foreach (var (reward, roadFraction, view) in _uncollectedRewards)
        {
            var isPassed = roadFraction <= Van.RoadFraction;
            var isWithinJourney = reward.RoadPosition.CompareTo(target) <= 0;
            if (isPassed && isWithinJourney)
                view.Collect(CollectedRewardsParent);
        }
    }
}

/// <summary>A reward on the map. It pops when the van reaches it.</summary>
public sealed class RushMapReward : Component
{
    /// <summary>Shows a small reward, which floats.</summary>
    public Node SmallRewardNode = null!;

    /// <summary>The case at the end of a step.</summary>
    public Picture StepEndCasePicture = null!;
    public Sprite? CaseSpriteAtRoadEnd;

    /// <summary>Shows the amount when the reward is collected.</summary>
    public Label AmountText = null!;

    private const float AmountDisplaySeconds = 0.35f;

    private bool _isCollected;

    public void ShowReward(RoadReward reward, bool isLast)
    {
        StepEndCasePicture.Node.SetActive(reward.SmallReward == null);
        if (isLast)
            StepEndCasePicture.Sprite = CaseSpriteAtRoadEnd ?? StepEndCasePicture.Sprite;
        if (reward.SmallReward.GetValidEntries() is [var first, ..])
        {
            new[] { first with { Caption = "" } }.CreateRewardViews(SmallRewardNode);
            AmountText.Text = $"+{first.Amount}";
        }
        _ = AnimationLoop.GetByName("BubbleFloat").StartAnimation(SmallRewardNode);
    }

    public void Collect(Node collectedParent)
    {
        if (_isCollected)
            return;
        _isCollected = true;
        Node.SetParent(collectedParent);
        AmountText.Node.SetActive(true);
        VisualEffects.Play("HitBurst", Node.WorldPosition, Node.Parent);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
        PlayCollectAnimation().FireAndForget();
    }

    private async Task PlayCollectAnimation()
    {
        _ = Node.ScaleTo(1.35f, 0.18f).SetEase(Ease.OutBack);
        await Node.Move(Node.WorldPosition + new Vector2(0, RiseDistance), 0.4f).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
        await Async.Delay(AmountDisplaySeconds, DestroyToken);
        await Node.ScaleTo(0, 0.25f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        Node.SetActive(false);
    }

    private float RiseDistance => 150 * Node.WorldScale.Y;
}
