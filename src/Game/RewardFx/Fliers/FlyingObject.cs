namespace RibbonRoom;

/// <summary>Anything that carries a reward across the screen. Its landing is reported whatever goes wrong on the way.</summary>
public abstract class FlyingObject : BaseSubscriber
{
    private const float PieceScale = 0.62f,
        BeyondEdge = 0.5f;

    public Picture Image = null!;

    /// <summary>Turns the picture while it is a coin.</summary>
    public SpriteSheetAnimation CoinAnimation = null!;
    public Label? Text;

    /// <summary>The plate and light behind a reward while it presents itself.</summary>
    public Node? Halo;

    /// <summary>The sparks it leaves behind once it is under way.</summary>
    public Node? Trail;

    private static readonly List<FlyingObject> InTheAir = [];

    private Action? _arrive,
        _landed;

    /// <summary>The icon on a strip that the piece flies to, and where it was then.</summary>
    private (Node Icon, Vector2 Place)? _course;
    private Vector2 _drift;
    private (CounterCurrency Pocket, int Amount)? _cargo;

    public static int Airborne => InTheAir.Count;

    /// <summary>Ends every journey at its goal.</summary>
    public static void LandAll() => InTheAir.ToList().ForEach(flier => flier.Land());

    public static T Create<T>(Node area, Vector2 worldPosition, Action? landed = null)
        where T : FlyingObject
    {
        var flier = Views.Create<T>(typeof(T).Name, area);
        flier.Node.WorldPosition = worldPosition;
        flier.Node.SetScale(0);
        flier._landed = landed;
        return flier;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        InTheAir.Add(this);
    }

    protected override void UpdateTick()
    {
        if (_drift != Vector2.Zero)
            Node.WorldPosition -= _drift;
        _drift = Vector2.Zero;
    }

    /// <summary>When a customer leaves, the strip moves up while the pieces are in the air, and takes them along.</summary>
    protected override void LateUpdate()
    {
        if (_course is not var (icon, place) || !icon.IsAlive())
            return;
        _drift = GoalOf(icon) - place;
        Node.WorldPosition += _drift;
    }

    protected override void OnDestroy()
    {
        InTheAir.Remove(this);
        base.OnDestroy();
        if (_cargo is var (pocket, amount))
            CurrentGame.Counters?.Lose(pocket, amount);
        // Its set ends without it, unless the whole screen is going.
        if (_landed is { } landed && MasterController.Instance is { } master)
            Tween.After(0, () => RewardLayer.Run(landed), master.Node);
    }

    protected void Show(RewardEntry prize)
    {
        Image.Sprite = prize.Picture;
        Text?.Text = prize.Caption;
    }

    /// <summary>Currency flies in several small pieces, and coins spin.</summary>
    protected void ShowPiece(Sprite? sprite)
    {
        Image.Sprite = sprite;
        Image.Node.SetScale(PieceScale);
        if (sprite == new CounterCurrency(CollectableType.Coin).Sprite)
            CoinAnimation.StartAnimation();
    }

    /// <summary>What the piece brings to a counter, which must not wait for it if it gets lost.</summary>
    protected void Carry(CounterCurrency pocket, int amount) => _cargo = (pocket, amount);

    protected void Launch(Func<Task> journey, Action arrive)
    {
        _arrive = arrive;
        Travel(journey).Forget();
    }

    protected Task Play(AnimationLoop loop, Vector2 target = default) => loop.StartLoopTargetPosition(Node, target).Wait(Life);

    protected Task Pause(float seconds) => seconds > 0 ? Async.Delay(seconds, Life) : Task.CompletedTask;

    /// <summary>Pops up with a burst and lingers for a moment, so that the player sees what was won.</summary>
    protected async Task Present(AnimationLoop appear, AnimationLoop linger, float delay)
    {
        await Pause(delay);
        Halo?.SetActive(true);
        await Play(appear);
        SoundRaiser.Raise(SoundController.Sounds.RewardArrival);
        Effects.Play("CollectSparks", Node.WorldPosition);
        await Play(linger);
        _ = Halo?.ScaleTo(0, 0.2f);
        _ = Text?.Node.ScaleTo(0, 0.2f);
    }

    /// <summary>A strip's icon may be out of view, a swipe away: then the piece slips out over the edge behind which it waits.</summary>
    protected async Task FlyTo(Node? target, AnimationLoop loop)
    {
        if (!target.IsAlive())
            return;
        Trail?.SetActive(true);
        if (target.GetInParents<ScrollableItem>() is null)
        {
            await Play(loop, target.WorldRect.Center);
            return;
        }
        _course = (target, GoalOf(target));
        await Play(loop, GoalOf(target));
        (_course, _drift) = (null, Vector2.Zero);
        if (target.IsAlive())
            Node.WorldPosition = GoalOf(target);
    }

    /// <summary>A place near the flier, at most so many world units away on either axis.</summary>
    protected Vector2 Scattered(float reach) => Node.WorldPosition + new Vector2(Rng.Cosmetic(-reach, reach), Rng.Cosmetic(-reach, reach));

    protected void Burst() => Effects.Play("HitBurst", Node.WorldPosition);

    private static Vector2 GoalOf(Node target)
    {
        var (place, view) = (target.WorldRect.Center, Camera.CurrentView);
        return place with { X = Math.Clamp(place.X, view.Min.X - BeyondEdge, view.Max.X + BeyondEdge) };
    }

    private async Task Travel(Func<Task> journey)
    {
        try
        {
            await journey();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
        }

        Land();
    }

    private void Land()
    {
        var (arrive, landed) = (_arrive, _landed);
        (_arrive, _landed, _cargo) = (null, null, null);
        if (arrive is null)
            return;
        Log.Guard(arrive);
        Node.Destroy();
        landed?.Invoke();
    }
}
