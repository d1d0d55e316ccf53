namespace RibbonRoom;

/// <summary>The map from the salon to the sea, with the road, its prizes and the van.</summary>
public sealed class RushRoadController : Component
{
    public Node Prizes = null!;

    /// <summary>What the van has touched rises in front of it.</summary>
    public Node Collected = null!;
    public RushCarController Van = null!;
    public string PrizeView = "RushMapItem";

    private readonly List<(RushPrize Prize, float Share, RushMapItem View)> _prizes = [];

    private RushRoad _road = null!;

    public void Show(RushRoad road, TravelPlace place)
    {
        _road = road;
        foreach (var prize in road.Prizes.Where(prize => prize.Place.CompareTo(place) > 0))
        {
            var share = road.GetCarPercentage(prize.Place);
            var view = Views.Create<RushMapItem>(PrizeView, Prizes);
            view.Node.Position = road.Way.Position(share);
            view.Show(prize, isLast: prize == road.Prizes[^1]);
            _prizes.Add((prize, share, view));
        }
        Van.Place(road.Way, road.GetCarPercentage(place));
    }

    public Task Drive(TravelPlace target, Action moved) => Van.Drive(_road.GetCarPercentage(target), () =>
        {
            foreach (var (_, _, view) in _prizes.Where(prize => prize.Share <= Van.Share && prize.Prize.Place.CompareTo(target) <= 0))
                view.Collect(Collected);
            moved();
        });
}

/// <summary>A prize by the road. It pops as the van touches it.</summary>
public sealed class RushMapItem : Component
{
    /// <summary>Holds a small prize, floating.</summary>
    public Node Small = null!;

    /// <summary>The case at the end of a step.</summary>
    public Picture Case = null!;
    public Sprite? LastCase;

    /// <summary>Tells how much it was, once it is the player's.</summary>
    public Label AmountText = null!;

    private const float ReadingSeconds = 0.35f;

    private bool _isCollected;

    public void Show(RushPrize prize, bool isLast)
    {
        Case.Node.SetActive(prize.Small == null);
        if (isLast)
            Case.Sprite = LastCase ?? Case.Sprite;
        if (prize.Small.Read() is [var first, ..])
        {
            new[] { first with { Caption = "" } }.ShowIn(Small);
            AmountText.Text = $"+{first.Amount}";
        }
        _ = AnimationLoop.Named("BubbleFloat").StartAnim(Small);
    }

    public void Collect(Node collected)
    {
        if (_isCollected)
            return;
        _isCollected = true;
        Node.SetParent(collected);
        AmountText.Node.SetActive(true);
        Effects.Play("HitBurst", Node.WorldPosition, Node.Parent);
        SoundRaiser.Raise(SoundController.Sounds.BoardItemBubblePop);
        Leave().Forget();
    }

    private async Task Leave()
    {
        _ = Node.ScaleTo(1.35f, 0.18f).With(Ease.OutBack);
        await Node.Move(Node.WorldPosition + new Vector2(0, Rise), 0.4f).With(Ease.OutCubic).Wait(Life);
        await Async.Delay(ReadingSeconds, Life);
        await Node.ScaleTo(0, 0.25f).With(Ease.InBack).Wait(Life);
        Node.SetActive(false);
    }

    private float Rise => 150 * Node.WorldScale.Y;
}
