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
            var pin = Views.Create<PoolRacerView>(nameof(PoolRacerView), RacersParent);
            pin.Initialize(racer, GetRacerPosition(racer.InitialPlatformIndex, racer.InitialSlot), ToggleRacerInFront);
            _racerViews.Add(pin);
        }
        SortRacers();
    }

    protected override Task MoveRacers()
    {
        var delay = 0f;
        List<Task> moves = [];
        foreach (var racer in RaceSnapshot.RacersInMoveOrder.Where(racer => racer.HasProgressed))
        {
            moves.Add(MoveAlongBagels(_racerViews.Find(pin => pin.Racer == racer)!, delay));
            if (racer.HasChangedPlatform)
                delay += RaceContent.JumpDelayNextPin;
        }
        return Task.WhenAll(moves);
    }

    /// <summary>From bagel to bagel, and from the last one to the chest.</summary>
    private async Task MoveAlongBagels(PoolRacerView racerView, float delay)
    {
        var racer = racerView.Racer;
        var end = racer.EndPlatformIndex;
        var path = Enumerable
            .Range(
                racer.InitialPlatformIndex + 1,
                Math.Max(0, Math.Min(end, RaceSnapshot.PlatformCountBeforeChests - 1) - racer.InitialPlatformIndex)
            )
            .ToList();
        if (end >= RaceSnapshot.PlatformCountBeforeChests && racer.HasChangedPlatform)
            path.Add(end);
        // The first bagel is only ever passed.
        if (racer.InitialPlatformIndex == 0 && path.Count > 0)
            path.Insert(0, 0);
        await Async.Delay(delay, DestroyToken);
        racerView.AnimatePoints(RaceContent.JumpSeconds * Math.Max(1, path.Count));
        foreach (var platform in path)
        {
            var slot = platform == end ? racer.EndSlot : 0;
            await racerView.JumpTo(
                platform == 0 ? Bagels[0].GetRacerPosition(slot) : GetRacerPosition(platform, slot),
                platform,
                slot,
                RaceContent.JumpSeconds
            );
            SortRacers();
            if (platform < RaceSnapshot.PlatformCountBeforeChests)
                Bagels[platform].PlayLandingAnimation();
            else
                Chests[RaceSnapshot.GoldChestPlatformIndex - platform].JumpOntoWinner(racerView.Node, PoolRacerView.WonChestHeight);
        }
        if (racer.ID == 0 && end >= RaceSnapshot.PlatformCountBeforeChests)
            Effects.Play("Confetti", racerView.Node.WorldPosition, Node);
        racerView.ShowRank();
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
        foreach (
            var pin in _racerViews
                .OrderBy(pin => pin.IsJumping || pin == _racerInFront)
                .ThenByDescending(pin => pin.CurrentPosition)
                .ToList()
        )
            pin.Node.MoveToFront();
    }

    private Node GetRacerPosition(int platform, int slot) =>
        platform == 0 ? StartPositions[slot]
        : platform < RaceSnapshot.PlatformCountBeforeChests ? Bagels[platform].GetRacerPosition(slot)
        : Chests[RaceSnapshot.GoldChestPlatformIndex - platform].WinnerPosition;
}
