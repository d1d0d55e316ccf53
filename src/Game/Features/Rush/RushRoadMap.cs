namespace RibbonRoom;

/// <summary>The map from the salon to the sea, with the road, its prizes and the van.</summary>
public sealed class RushRoadMap : Component
{
    public Node RewardsParent = null!;

    /// <summary>What the van has touched rises in front of it.</summary>
    public Node CollectedRewardsParent = null!;
    public RushVan Van = null!;
    public string RewardViewName = "RushMapReward";

    private readonly List<(RoadReward Prize, float Share, RushMapReward View)> _uncollectedRewards = [];

    private RushRoad _road = null!;

    public void ShowRoad(RushRoad road, TravelPosition position)
    {
        _road = road;
        foreach (var prize in road.RoadRewards.Where(prize => prize.RoadPosition.CompareTo(position) > 0))
        {
            var share = road.GetRoadFraction(prize.RoadPosition);
            var view = Views.Create<RushMapReward>(RewardViewName, RewardsParent);
            view.Node.Position = road.RoadCurve.GetPosition(share);
            view.ShowReward(prize, isLast: prize == road.RoadRewards[^1]);
            _uncollectedRewards.Add((prize, share, view));
        }
        Van.PlaceOnRoad(road.RoadCurve, road.GetRoadFraction(position));
    }

    public Task DriveVanTo(TravelPosition target, Action onMoved) => Van.DriveTo(_road.GetRoadFraction(target), () =>
        {
            foreach (
                var (_, _, view) in _uncollectedRewards.Where(prize =>
                    prize.Share <= Van.RoadFraction && prize.Prize.RoadPosition.CompareTo(target) <= 0
                )
            )
                view.Collect(CollectedRewardsParent);
            onMoved();
        });
}

/// <summary>A prize by the road. It pops as the van touches it.</summary>
public sealed class RushMapReward : Component
{
    /// <summary>Holds a small prize, floating.</summary>
    public Node SmallRewardNode = null!;

    /// <summary>The case at the end of a step.</summary>
    public Picture CasePicture = null!;
    public Sprite? LastCaseSprite;

    /// <summary>Tells how much it was, once it is the player's.</summary>
    public Label AmountText = null!;

    private const float AmountDisplaySeconds = 0.35f;

    private bool _isCollected;

    public void ShowReward(RoadReward reward, bool isLast)
    {
        CasePicture.Node.SetActive(reward.SmallReward == null);
        if (isLast)
            CasePicture.Sprite = LastCaseSprite ?? CasePicture.Sprite;
        if (reward.SmallReward.GetValidEntries() is [var first, ..])
        {
            new[] { first with { Caption = "" } }.CreateRewardViews(SmallRewardNode);
            AmountText.Text = $"+{first.Amount}";
        }
        _ = AnimationLoop.Named("BubbleFloat").StartAnimation(SmallRewardNode);
    }

    public void Collect(Node collectedParent)
    {
        if (_isCollected)
            return;
        _isCollected = true;
        Node.SetParent(collectedParent);
        AmountText.Node.SetActive(true);
        Effects.Play("HitBurst", Node.WorldPosition, Node.Parent);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
        RiseAndVanish().FireAndForget();
    }

    private async Task RiseAndVanish()
    {
        _ = Node.ScaleTo(1.35f, 0.18f).SetEase(Ease.OutBack);
        await Node.Move(Node.WorldPosition + new Vector2(0, RiseDistance), 0.4f).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
        await Async.Delay(AmountDisplaySeconds, DestroyToken);
        await Node.ScaleTo(0, 0.25f).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        Node.SetActive(false);
    }

    private float RiseDistance => 150 * Node.WorldScale.Y;
}
