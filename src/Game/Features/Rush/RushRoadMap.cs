/*
 * Places the uncollected rewards along the road and hands them over as the van passes. ShowRoad
 * must run before DriveVanTo, because it stores the road, creates the reward views and sets the
 * van down. During the drive, the van calls back after each movement, and the map compares the
 * van's fraction with the stored ones. A collected view moves in front of the van, shows its
 * amount and fades out by shrinking, independently of the drive.
 */
namespace RibbonRoom;

/// <summary>The map with the road, its rewards and the van.</summary>
public sealed class RushRoadMap : Component
{
    public Node RewardsParent = null!;

    /// <summary>The parent of collected rewards, in front of the van.</summary>
    public Node CollectedRewardsParent = null!;
    public RushVanView Van = null!;
    public string RewardViewName = "RushMapRewardView";

    /// <summary>
    /// Entries remain here after collection. The view itself ignores repeated calls, so the list
    /// needn't change while it is being looped over.
    /// </summary>
    private readonly List<(RushRoadReward Reward, float RoadFraction, RushMapRewardView View)> _uncollectedRewards = [];

    private RushRoad _shownRoad = null!;

    public void ShowRoad(RushRoad road, TravelingFigurePosition position)
    {
        _shownRoad = road;
        // A reward exactly at the starting position counts as already reached and gets no view.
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
            // Collects first, then lets the caller react to the van's new place.
            CollectRewardsPassedByVan(target);
            onEachFrame();
        });
    }

    private void CollectRewardsPassedByVan(TravelingFigurePosition target)
    {
        foreach (var (reward, roadFraction, view) in _uncollectedRewards)
        {
            // The fraction alone isn't enough, because steps beyond the configured road positions
            // share the last one. With 4 positions, numbered 0 to 3, the ends of steps 3 and 4
            // both lie at position 3. A van that stops at the end of step 3 must not collect the
            // reward of step 4, so the logical position is compared too.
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
        // Shows the first valid reward. Its own amount text is blanked, since AmountText shows the
        // number on collection.
        if (reward.SmallReward is { } smallReward && smallReward.GetValidRewards() is [var first, ..])
        {
            new[] { first with { AmountText = "" } }.CreateRewardViews(SmallRewardNode);
            AmountText.Text = $"+{NumberFormatter.Format(first.Amount)}";
        }
        _ = AnimationPreset.GetByName("BubbleFloat").StartAnimation(SmallRewardNode);
    }

    public void CollectReward(Node newParent)
    {
        // The map calls this again on later frames for a reward already passed, so the effects and
        // sound must start just once.
        if (_isCollected)
            return;
        _isCollected = true;
        Node.SetParent(newParent);
        AmountText.Node.SetActive(true);
        VisualEffects.Play("HitBurst", Node.WorldPosition, Node.Parent);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
        PlayCollectAnimation().FireAndForget();
    }

    /// <summary>
    /// Takes about a second in all: 0.4 to rise, 0.35 to read the amount and 0.25 to shrink. The
    /// short growth overlaps the rise.
    /// </summary>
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

    /// <summary>
    /// Scaled to match movement in world coordinates: at a world scale of 0.5, the view rises by
    /// 75.
    /// </summary>
    private float RiseDistanceWhenCollected => 150 * Node.WorldScale.Y;
}
