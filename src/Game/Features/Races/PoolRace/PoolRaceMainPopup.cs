namespace RibbonRoom;

/// <summary>Ten bagels float in a pool, and beyond them stand the chests.</summary>
public sealed class PoolRaceMainPopup : RaceMainPopup
{
    /// <summary>From the start to the goal.</summary>
    public List<PoolRaceBagel> Bagels = [];

    /// <summary>Who has not moved yet waits in the water, side by side: the leader in the middle.</summary>
    public List<Node> StartPlaces = [];

    /// <summary>Everybody is in it, in front of the bagels.</summary>
    public Node PinParent = null!;

    private readonly List<PoolRacePinController> _pins = [];

    /// <summary>Whom the player has tapped to see her better.</summary>
    private PoolRacePinController? _lastComeForwardPin;

    protected override Node Track => PinParent;

    protected override void ShowSprint(int number)
    {
        if (number > 1)
            TitleText?.Text += $" {number}";
    }

    protected override void PlaceRacers()
    {
        foreach (var bagel in Bagels)
            bagel.Float();
        foreach (var racer in Info.Racers)
        {
            var pin = Views.Create<PoolRacePinController>(nameof(PoolRacePinController), PinParent);
            pin.Initialize(racer, PlaceOf(racer.InitialPlatformIndex, racer.InitialTargetTransformIndex), MakePinForward);
            _pins.Add(pin);
        }
        SortPins();
    }

    protected override Task MoveRacers()
    {
        var delay = 0f;
        List<Task> moves = [];
        foreach (var racer in Info.InOrderOfMoves.Where(racer => racer.IsProgressAnimate))
        {
            moves.Add(Move(_pins.Find(pin => pin.Racer == racer)!, delay));
            if (racer.IsJumpAnimate)
                delay += Timing.JumpDelayNextPin;
        }
        return Task.WhenAll(moves);
    }

    /// <summary>From bagel to bagel, and from the last one to the chest.</summary>
    private async Task Move(PoolRacePinController pin, float delay)
    {
        var racer = pin.Racer;
        var end = racer.EndPlatformIndex;
        var path = Enumerable
            .Range(racer.InitialPlatformIndex + 1, Math.Max(0, Math.Min(end, RaceViewInfo.BagelCount - 1) - racer.InitialPlatformIndex))
            .ToList();
        if (end >= RaceViewInfo.BagelCount && racer.IsJumpAnimate)
            path.Add(end);
        // The first bagel is only ever passed.
        if (racer.InitialPlatformIndex == 0 && path.Count > 0)
            path.Insert(0, 0);
        await Async.Delay(delay, Life);
        pin.CountUp(Timing.JumpSeconds * Math.Max(1, path.Count));
        foreach (var platform in path)
        {
            var slot = platform == end ? racer.EndTargetTransformIndex : 0;
            await pin.JumpTo(platform == 0 ? Bagels[0].PlaceOf(slot) : PlaceOf(platform, slot), platform, slot, Timing.JumpSeconds);
            SortPins();
            if (platform < RaceViewInfo.BagelCount)
                Bagels[platform].LandingAnimation();
            else
                Chests[RaceViewInfo.GoldenRewardIndex - platform].LeapOnto(pin.Node, PoolRacePinController.Height);
        }
        if (racer.ID == 0 && end >= RaceViewInfo.BagelCount)
            Effects.Play("Confetti", pin.Node.WorldPosition, Node);
        pin.ShowRank();
    }

    /// <summary>A tap brings a racer to the front, and another one sends her back.</summary>
    private void MakePinForward(PoolRacePinController pin)
    {
        if (_pins.Exists(other => other.IsJumping))
            return;
        _lastComeForwardPin = _lastComeForwardPin == pin ? null : pin;
        SortPins();
    }

    /// <summary>Who is nearer stands in front, and so does who has the better place. In flight they are before all others.</summary>
    private void SortPins()
    {
        foreach (
            var pin in _pins
                .OrderBy(pin => pin.IsJumping || pin == _lastComeForwardPin)
                .ThenByDescending(pin => pin.CurrentPlatform)
                .ToList()
        )
            pin.Node.MoveToFront();
    }

    private Node PlaceOf(int platform, int place) =>
        platform == 0 ? StartPlaces[place]
        : platform < RaceViewInfo.BagelCount ? Bagels[platform].PlaceOf(place)
        : Chests[RaceViewInfo.GoldenRewardIndex - platform].Landing;
}
