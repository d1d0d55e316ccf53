namespace RibbonRoom;

/// <summary>The way from the roofs of the town up to the stars, with its stations and the heroine.</summary>
public sealed class GalacticDreamSky : Component
{
    /// <summary>They slide up together as the dream begins.</summary>
    public Node Pieces = null!,
        Stations = null!;
    public GalacticDreamSleeper Sleeper = null!;

    public string StationView = "GalacticDreamStation";

    /// <summary>Heights over the foot of the sky: where she sets out, the first station, and from one station to the next.</summary>
    public float StartHeight = 650,
        FirstStation = 950,
        StationDistance = 450;

    /// <summary>Where she flies beside the stations, and how far she swings out between two.</summary>
    public float Column = -298,
        Swing = 26;

    public float SecondsPerStation = 0.95f,
        LongestFlight = 7.5f;

    private readonly List<GalacticDreamStation> _stations = [];

    public Vector2 StartPoint => new(Column, StartHeight);

    public void Show(GalacticDreamHandler dream, TravelPlace place)
    {
        ShowPieces(dream);
        foreach (var (i, step) in dream.Rewards.Index())
        {
            var station = Views.Create<GalacticDreamStation>(StationView, Stations);
            station.Node.AnchoredPosition = new(0, HeightOf(i + 1));
            var state =
                i + 1 < place.Step ? GalacticDreamStation.StepState.Done
                : i + 1 == place.Step ? GalacticDreamStation.StepState.Current
                : GalacticDreamStation.StepState.Default;
            station.Show(step, i + 1, dream.Text($"key_station_{i + 1}"), dream.GetCurrencySet().Items[0].Image, state);
            _stations.Add(station);
        }
        MoveTo(ProgressOf(dream, place));
    }

    /// <summary>One flight, however many stations lie on the way. She presses their buttons in passing.</summary>
    /// <param name="moved">Hears of every step.</param>
    public async Task Fly(GalacticDreamHandler dream, Travel flight, Action moved)
    {
        var (from, to) = (ProgressOf(dream, flight.From), ProgressOf(dream, flight.To));
        var next = flight.From.Step;
        Sleeper.Fly();
        SoundRaiser.Raise(SoundController.Sounds.MetaSlide);
        await Tween
            .Value(
                from,
                to,
                Math.Min(LongestFlight, 0.7f + SecondsPerStation * (to - from)),
                progress =>
                {
                    for (; next < flight.To.Step && progress >= next - 0.02f; next++)
                    {
                        Sleeper.Tap();
                        _stations[next - 1].Complete().Forget();
                    }
                    MoveTo(progress);
                    moved();
                },
                Node
            )
            .With(Ease.InOutSine)
            .Wait(Life);
        Sleeper.Rest();
    }

    /// <summary>Where she floats, in screen units over the foot of the sky.</summary>
    private void MoveTo(float progress)
    {
        var passed = (int)progress;
        Sleeper.Node.AnchoredPosition = new(
            Column - Swing * MathF.Sin(progress * MathF.Tau),
            Maths.Lerp(HeightOf(passed), HeightOf(Math.Min(passed + 1, _stations.Count)), progress - passed)
        );
        if (passed < _stations.Count)
            _stations[passed].SetShare(progress - passed);
    }

    private float HeightOf(int station) => station == 0 ? StartHeight : FirstStation + (station - 1) * StationDistance;

    /// <summary>Stations passed, and the share of the way to the next.</summary>
    private static float ProgressOf(GalacticDreamHandler dream, TravelPlace place) =>
        place.Step > dream.Rewards.Count
            ? dream.Rewards.Count
            : place.Step - 1 + Math.Min(0.999f, (float)place.Points / dream.Rewards[place.Step - 1].NeededPoint);

    private void ShowPieces(GalacticDreamHandler dream)
    {
        var (content, height) = (dream.Content, 0f);
        var inTheMiddle = dream.Rewards.Count - content.StationBottom.Stations - content.StationTop.Stations;
        var middles = content.StationMid.Stations > 0 ? Math.Max(0, inTheMiddle / content.StationMid.Stations) : 0;
        foreach (
            var piece in (DreamSkyPiece[])[content.StationBottom, .. Enumerable.Repeat(content.StationMid, middles), content.StationTop]
        )
        {
            var picture = Views.Create<Picture>("GalacticDreamSkyPiece", Pieces);
            picture.Sprite = piece.Picture;
            (picture.Node.Size, picture.Node.AnchoredPosition) = (new(Node.Size.X, piece.Height), new(0, height));
            height += piece.Height;
        }
        Node.Size = Node.Size.WithY(height);
    }
}

/// <summary>The heroine, asleep on her cloud.</summary>
public sealed class GalacticDreamSleeper : Component
{
    public Figure Heroine = null!;
    public Figure Cloud = null!;
    public Particles Trail = null!;
    public Node Bubble = null!;

    public void Rest()
    {
        Trail.Loop = false;
        Heroine.Play("IDLE", loop: true);
        Cloud.Play("IDLE", loop: true);
    }

    public void Fly()
    {
        Trail.Loop = true;
        Trail.Play();
        Heroine.Play("FLY", loop: true);
        Cloud.Play("FLY", loop: true);
    }

    /// <summary>She reaches out for a button without waking up.</summary>
    public void Tap()
    {
        Heroine.Play("TAB");
        Heroine.Queue("FLY", loop: true);
    }

    /// <summary>At the end of the galaxy the gown is hers, as long as she sleeps.</summary>
    public void DressUp()
    {
        Heroine.SetSkins("dream-won");
        Effects.Play("DreamBurst", Node.WorldPosition, Node);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Rest();
    }
}
