namespace RibbonRoom;

/// <summary>Ten bagels float in a pool, and beyond them stand the chests.</summary>
public sealed class PoolRaceMainPopup : RaceMainPopup
{
    /// <summary>From the start to the goal.</summary>
    public List<PoolRaceBagel> Bagels = [];

    /// <summary>Who has not moved yet waits in the water, side by side: the leader in the middle.</summary>
    public List<Node> StartPositions = [];

    /// <summary>Everybody is in it, in front of the bagels.</summary>
    public Node RacersParent = null!;

    private readonly List<PoolRacerView> _racerViews = [];

    /// <summary>Whom the player has tapped to see her better.</summary>
    private PoolRacerView? _racerInFront;

    protected override Node TrackNode => RacersParent;

    protected override void ShowSprintNumber(int number)
    {
        if (number > 1)
            TitleText?.Text += $" {number}";
    }

    protected override void PlaceRacers()
    {
        foreach (var bagel in Bagels)
            bagel.StartFloating();
        foreach (var racer in RaceSnapshot.Racers)
        {
            var racerView = Views.Create<PoolRacerView>(nameof(PoolRacerView), RacersParent);
            racerView.Initialize(racer, GetRacerPosition(racer.InitialPlatformIndex, racer.InitialSlot), ToggleRacerInFront);
            _racerViews.Add(racerView);
        }
        SortRacers();
    }

    protected override Task MoveRacers()
    {
        var delay = 0f;
        List<Task> moves = [];
        foreach (var racer in RaceSnapshot.RacersInMoveOrder.Where(racer => racer.HasProgressed))
        {
            var racerView = _racerViews.Find(view => view.Racer == racer)!;
            moves.Add(MoveAlongBagels(racerView, delay));
            if (racer.HasChangedPlatform)
                delay += RaceContent.JumpDelayNextPin;
        }
        return Task.WhenAll(moves);
    }

    /// <summary>From bagel to bagel, and from the last one to the chest.</summary>
    private async Task MoveAlongBagels(PoolRacerView racerView, float delay)
    {
        var racer = racerView.Racer;
        var path = GetPlatformsToJumpTo(racer);
        await Async.Delay(delay, DestroyToken);
        racerView.AnimatePoints(RaceContent.JumpSeconds * Math.Max(1, path.Count));
        foreach (var platform in path)
        {
            var slot = platform == racer.EndPlatformIndex ? racer.EndSlot : 0;
            var position = platform == 0 ? Bagels[0].GetRacerPosition(slot) : GetRacerPosition(platform, slot);
            await racerView.JumpTo(position, platform, slot, RaceContent.JumpSeconds);
            SortRacers();
            if (platform < RaceSnapshot.PlatformCountBeforeChests)
                Bagels[platform].PlayLandingAnimation();
            else
                Chests[RaceSnapshot.GoldChestPlatformIndex - platform].JumpOntoWinner(racerView.Node, PoolRacerView.WonChestHeight);
        }
        if (racer.ID == 0 && racer.EndPlatformIndex >= RaceSnapshot.PlatformCountBeforeChests)
            Effects.Play("Confetti", racerView.Node.WorldPosition, Node);
        racerView.ShowRank();
    }

    private static List<int> GetPlatformsToJumpTo(RacerSnapshot racer)
    {
        List<int> path = [];
        var lastBagel = Math.Min(racer.EndPlatformIndex, RaceSnapshot.PlatformCountBeforeChests - 1);
        for (var bagel = racer.InitialPlatformIndex + 1; bagel <= lastBagel; bagel++)
            path.Add(bagel);
        if (racer.EndPlatformIndex >= RaceSnapshot.PlatformCountBeforeChests && racer.HasChangedPlatform)
            path.Add(racer.EndPlatformIndex);
        // The first bagel is only ever passed.
        if (racer.InitialPlatformIndex == 0 && path.Count > 0)
            path.Insert(0, 0);
        return path;
    }

    /// <summary>A tap brings a racer to the front, and another one sends her back.</summary>
    private void ToggleRacerInFront(PoolRacerView racerView)
    {
        if (_racerViews.Exists(other => other.IsJumping))
            return;
        _racerInFront = _racerInFront == racerView ? null : racerView;
        SortRacers();
    }

    /// <summary>Who is nearer stands in front, and so does who has the better place. In flight they are before all others.</summary>
    private void SortRacers()
    {
        var fromBackToFront = _racerViews
            .OrderBy(view => view.IsJumping || view == _racerInFront)
            .ThenByDescending(view => view.CurrentPosition)
            .ToList();
        foreach (var racerView in fromBackToFront)
            racerView.Node.MoveToFront();
    }

    private Node GetRacerPosition(int platform, int slot)
    {
        if (platform == 0)
            return StartPositions[slot];
        if (platform < RaceSnapshot.PlatformCountBeforeChests)
            return Bagels[platform].GetRacerPosition(slot);
        return Chests[RaceSnapshot.GoldChestPlatformIndex - platform].WinnerPosition;
    }
}
