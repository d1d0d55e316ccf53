namespace RibbonRoom;

/// <summary>The sky with the stations and the heroine.</summary>
public sealed class GalacticDreamSky : Component
{
    public Node SkyPiecesParent = null!,
        StationsParent = null!;
    public GalacticDreamHeroine SleepingHeroine = null!;

    public string StationViewName = "GalacticDreamStationView";

    /// <summary>
    /// Heights above the bottom of the sky: the heroine's start, the first station, and the distance between two stations.
    /// </summary>
    public float HeroineStartAltitude = 650,
        FirstStationAltitude = 950,
        DistanceBetweenStations = 450;

    /// <summary>The heroine's horizontal position, and how far she swings between two stations.</summary>
    public float HeroineX = -298,
        HeroineSwingWidth = 26;

    public float FlightSecondsPerStation = 0.95f,
        MaxFlightSeconds = 7.5f;

    private const float MinFlightSeconds = 0.7f,
        // The heroine presses a station's button when this fraction of the way between two stations is left.
        WayFractionLeftWhenHeroinePressesButton = 0.02f,
        // The highest progress towards the next station, as a fraction of the way. It is below 1, so that the station does not count as
        // passed.
        MaxProgressTowardsNextStation = 0.999f;

    private readonly List<GalacticDreamStationView> _stations = [];

    public Vector2 HeroineStartPosition => new(HeroineX, HeroineStartAltitude);

    public void ShowStationsAndHeroine(GalacticDreamHandler handler, TravelingFigurePosition position)
    {
        CreateSkyPieces(handler);
        var starSprite = handler.GetCurrencyItemSet().Items[0].Image;
        foreach (var (index, step) in handler.Progress.Steps.Index())
        {
            var number = index + 1;
            var station = ViewFactory.Create<GalacticDreamStationView>(StationViewName, StationsParent);
            station.Node.AnchoredPosition = new(0, GetStationAltitude(number));
            station.ShowStation(
                step,
                number,
                handler.GetEventText($"key_station_{number}"),
                starSprite,
                GetStationState(number, position.Step)
            );
            _stations.Add(station);
        }
        MoveHeroineAlongRoute(GetProgressInStations(handler, position));
    }

    private static GalacticDreamStationView.StationState GetStationState(int stationNumber, int currentStationNumber)
    {
        if (stationNumber < currentStationNumber)
            return GalacticDreamStationView.StationState.Done;
        return stationNumber == currentStationNumber
            ? GalacticDreamStationView.StationState.Current
            : GalacticDreamStationView.StationState.Default;
    }

    /// <summary>Flies the heroine past any number of stations, whose buttons she presses.</summary>
    public async Task FlyHeroine(GalacticDreamHandler handler, TravelingFigureJourney journey, Action onMoved)
    {
        var startProgress = GetProgressInStations(handler, journey.From);
        var endProgress = GetProgressInStations(handler, journey.To);
        var seconds = Math.Min(MaxFlightSeconds, MinFlightSeconds + FlightSecondsPerStation * (endProgress - startProgress));
        var nextStation = journey.From.Step;
        SleepingHeroine.PlayFlyingAnimation();
        SoundEffects.Play(SoundController.Sounds.MetaSlide);
        await Tween.AnimateValue(startProgress, endProgress, seconds, MoveTo, Node).SetEase(Ease.InOutSine).WaitForEnd(DestroyToken);
        SleepingHeroine.PlayIdleAnimation();

        void MoveTo(float progress)
        {
            while (nextStation < journey.To.Step && progress >= nextStation - WayFractionLeftWhenHeroinePressesButton)
                CompleteNextStation();
            MoveHeroineAlongRoute(progress);
            onMoved();
        }

        void CompleteNextStation()
        {
            SleepingHeroine.AnimateStationButtonPress();
            _stations[nextStation - 1].PlayStationCompletedAnimation().FireAndForget();
            nextStation++;
        }
    }

    /// <summary>Moves the heroine. The whole part of the progress is the number of passed stations.</summary>
    private void MoveHeroineAlongRoute(float progressInStations)
    {
        var passedStations = (int)progressInStations;
        var fraction = progressInStations - passedStations;
        var lowerHeight = GetStationAltitude(passedStations);
        var upperHeight = GetStationAltitude(Math.Min(passedStations + 1, _stations.Count));
        SleepingHeroine.Node.AnchoredPosition = new(
            HeroineX - HeroineSwingWidth * MathF.Sin(progressInStations * MathF.Tau),
            Maths.Lerp(lowerHeight, upperHeight, fraction)
        );
        if (passedStations < _stations.Count)
            _stations[passedStations].ShowProgressToStation(fraction);
    }

    private float GetStationAltitude(int stationNumber) =>
        stationNumber == 0 ? HeroineStartAltitude : FirstStationAltitude + (stationNumber - 1) * DistanceBetweenStations;

    /// <summary>Returns the number of passed stations, plus the fraction of the way to the next one.</summary>
    private static float GetProgressInStations(GalacticDreamHandler handler, TravelingFigurePosition position)
    {
        if (position.Step > handler.Progress.Steps.Count)
            return handler.Progress.Steps.Count;
        var fraction = (float)position.PointsInStep / handler.Progress.Steps[position.Step - 1].NeededPoint;
        return position.Step - 1 + Math.Min(MaxProgressTowardsNextStation, fraction);
    }

    private void CreateSkyPieces(GalacticDreamHandler handler)
    {
        var content = handler.Content;
        var height = 0f;
        var middlePieceCount = GetMiddleSkyPieceCount(handler);
        AddPiece(content.StationBottom);
        for (var i = 0; i < middlePieceCount; i++)
            AddPiece(content.StationMid);
        AddPiece(content.StationTop);
        Node.Size = Node.Size.WithY(height);

        void AddPiece(GalacticDreamSkyPiece piece)
        {
            var picture = ViewFactory.Create<Picture>("GalacticDreamSkyPiece", SkyPiecesParent);
            picture.Sprite = piece.Picture;
            picture.Node.Size = new(Node.Size.X, piece.Height);
            picture.Node.AnchoredPosition = new(0, height);
            height += piece.Height;
        }
    }

    private static int GetMiddleSkyPieceCount(GalacticDreamHandler handler)
    {
        var content = handler.Content;
        if (content.StationMid.Stations <= 0)
            return 0;
        var stationsInMiddle = handler.Progress.Steps.Count - content.StationBottom.Stations - content.StationTop.Stations;
        return Math.Max(0, stationsInMiddle / content.StationMid.Stations);
    }
}

/// <summary>The heroine, asleep on a cloud.</summary>
public sealed class GalacticDreamHeroine : Component
{
    public Figure HeroineFigure = null!;
    public Figure CloudFigure = null!;
    public Particles TrailParticles = null!;
    public Node DreamBubble = null!;

    public void PlayIdleAnimation()
    {
        TrailParticles.Loop = false;
        HeroineFigure.PlayClip("IDLE", loop: true);
        CloudFigure.PlayClip("IDLE", loop: true);
    }

    public void PlayFlyingAnimation()
    {
        TrailParticles.Loop = true;
        TrailParticles.Play();
        HeroineFigure.PlayClip("FLY", loop: true);
        CloudFigure.PlayClip("FLY", loop: true);
    }

    public void AnimateStationButtonPress()
    {
        HeroineFigure.PlayClip("TAB");
        HeroineFigure.QueueClip("FLY", loop: true);
    }

    /// <summary>Shows the heroine in the gown that she wins at the end of the galaxy.</summary>
    public void ShowWonGown()
    {
        HeroineFigure.SetSkins("dream-won");
        VisualEffects.Play("DreamBurst", Node.WorldPosition, Node);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        PlayIdleAnimation();
    }
}
