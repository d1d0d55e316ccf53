namespace RibbonRoom;

/// <summary>The way from the roofs of the town up to the stars, with its stations and the heroine.</summary>
public sealed class GalacticDreamSky : Component
{
    /// <summary>They slide up together as the dream begins.</summary>
    public Node SkyPieces = null!,
        StationsParent = null!;
    public GalacticDreamHeroine SleepingHeroine = null!;

    public string StationViewName = "GalacticDreamStation";

    /// <summary>Heights over the foot of the sky: where she sets out, the first station, and from one station to the next.</summary>
    public float StartHeight = 650,
        FirstStationHeight = 950,
        StationDistance = 450;

    /// <summary>Where she flies beside the stations, and how far she swings out between two.</summary>
    public float HeroineX = -298,
        SwingWidth = 26;

    public float SecondsPerStation = 0.95f,
        MaxFlightSeconds = 7.5f;

    private readonly List<GalacticDreamStation> _stations = [];

    public Vector2 StartPoint => new(HeroineX, StartHeight);

    public void Show(GalacticDreamHandler dream, TravelPosition place)
    {
        CreateSkyPieces(dream);
        foreach (var (i, step) in dream.Rewards.Index())
        {
            var station = Views.Create<GalacticDreamStation>(StationViewName, StationsParent);
            station.Node.AnchoredPosition = new(0, GetStationHeight(i + 1));
            var state =
                i + 1 < place.Step ? GalacticDreamStation.StationState.Done
                : i + 1 == place.Step ? GalacticDreamStation.StationState.Current
                : GalacticDreamStation.StationState.Default;
            station.Show(step, i + 1, dream.GetText($"key_station_{i + 1}"), dream.GetCurrencyItemSet().Items[0].Image, state);
            _stations.Add(station);
        }
        MoveHeroineTo(GetProgress(dream, place));
    }

    /// <summary>One flight, however many stations lie on the way. She presses their buttons in passing.</summary>
    /// <param name="onMoved">Hears of every step.</param>
    public async Task FlyHeroine(GalacticDreamHandler dream, Journey flight, Action onMoved)
    {
        var (from, to) = (GetProgress(dream, flight.From), GetProgress(dream, flight.To));
        var next = flight.From.Step;
        SleepingHeroine.PlayFlying();
        SoundEffects.Play(SoundController.Sounds.MetaSlide);
        await Tween
            .AnimateValue(
                from,
                to,
                Math.Min(MaxFlightSeconds, 0.7f + SecondsPerStation * (to - from)),
                progress =>
                {
                    for (; next < flight.To.Step && progress >= next - 0.02f; next++)
                    {
                        SleepingHeroine.PlayButtonPress();
                        _stations[next - 1].PlayCompletion().FireAndForget();
                    }
                    MoveHeroineTo(progress);
                    onMoved();
                },
                Node
            )
            .SetEase(Ease.InOutSine)
            .WaitForEnd(DestroyToken);
        SleepingHeroine.PlayIdle();
    }

    /// <summary>Where she floats, in screen units over the foot of the sky.</summary>
    private void MoveHeroineTo(float progress)
    {
        var passed = (int)progress;
        SleepingHeroine.Node.AnchoredPosition = new(
            HeroineX - SwingWidth * MathF.Sin(progress * MathF.Tau),
            Maths.Lerp(GetStationHeight(passed), GetStationHeight(Math.Min(passed + 1, _stations.Count)), progress - passed)
        );
        if (passed < _stations.Count)
            _stations[passed].SetProgress(progress - passed);
    }

    private float GetStationHeight(int station) => station == 0 ? StartHeight : FirstStationHeight + (station - 1) * StationDistance;

    /// <summary>Stations passed, and the share of the way to the next.</summary>
    private static float GetProgress(GalacticDreamHandler dream, TravelPosition place) =>
        place.Step > dream.Rewards.Count
            ? dream.Rewards.Count
            : place.Step - 1 + Math.Min(0.999f, (float)place.PointsIntoStep / dream.Rewards[place.Step - 1].NeededPoint);

    private void CreateSkyPieces(GalacticDreamHandler dream)
    {
        var (content, height) = (dream.Content, 0f);
        var inTheMiddle = dream.Rewards.Count - content.StationBottom.Stations - content.StationTop.Stations;
        var middles = content.StationMid.Stations > 0 ? Math.Max(0, inTheMiddle / content.StationMid.Stations) : 0;
        foreach (
            var piece in (DreamSkyPiece[])[content.StationBottom, .. Enumerable.Repeat(content.StationMid, middles), content.StationTop]
        )
        {
            var picture = Views.Create<Picture>("GalacticDreamSkyPiece", SkyPieces);
            picture.Sprite = piece.Picture;
            (picture.Node.Size, picture.Node.AnchoredPosition) = (new(Node.Size.X, piece.Height), new(0, height));
            height += piece.Height;
        }
        Node.Size = Node.Size.WithY(height);
    }
}

/// <summary>The heroine, asleep on her cloud.</summary>
public sealed class GalacticDreamHeroine : Component
{
    public Figure HeroineFigure = null!;
    public Figure CloudFigure = null!;
    public Particles TrailParticles = null!;
    public Node DreamBubble = null!;

    public void PlayIdle()
    {
        TrailParticles.Loop = false;
        HeroineFigure.PlayClip("IDLE", loop: true);
        CloudFigure.PlayClip("IDLE", loop: true);
    }

    public void PlayFlying()
    {
        TrailParticles.Loop = true;
        TrailParticles.Play();
        HeroineFigure.PlayClip("FLY", loop: true);
        CloudFigure.PlayClip("FLY", loop: true);
    }

    /// <summary>She reaches out for a button without waking up.</summary>
    public void PlayButtonPress()
    {
        HeroineFigure.PlayClip("TAB");
        HeroineFigure.QueueClip("FLY", loop: true);
    }

    /// <summary>At the end of the galaxy the gown is hers, as long as she sleeps.</summary>
    public void PlayGownWon()
    {
        HeroineFigure.SetSkins("dream-won");
        Effects.Play("DreamBurst", Node.WorldPosition, Node);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        PlayIdle();
    }
}
