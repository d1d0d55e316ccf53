namespace RibbonRoom;

/// <summary>Anything that carries a reward across the screen. Its landing is reported whatever goes wrong on the way.</summary>
public abstract class FlyingObject : GameComponent
{
    private const float CurrencyPieceScale = 0.62f,
        OffscreenMargin = 0.5f;

    public Picture Picture = null!;

    /// <summary>Turns the picture while it is a coin.</summary>
    public SpriteSheetAnimation CoinSpinAnimation = null!;
    public Label? AmountText;

    /// <summary>The plate and light behind a reward while it presents itself.</summary>
    public Node? Glow;

    /// <summary>The sparks it leaves behind once it is under way.</summary>
    public Node? Trail;

    private static readonly List<FlyingObject> FlyingObjects = [];

    private Action? _landingEffect,
        _landedCallback;

    /// <summary>The icon on a strip that the piece flies to, and where it was then.</summary>
    private (Node Icon, Vector2 Place)? _taskStripTarget;
    private Vector2 _taskStripMovement;
    private (CounterCurrency Pocket, int Amount)? _carriedCurrency;

    public static int FlyingCount => FlyingObjects.Count;

    /// <summary>Ends every journey at its goal.</summary>
    public static void FinishAllFlights() => FlyingObjects.ToList().ForEach(flier => flier.FinishFlight());

    public static T Create<T>(Node parent, Vector2 worldPosition, Action? onLanded = null)
        where T : FlyingObject
    {
        var flier = Views.Create<T>(typeof(T).Name, parent);
        flier.Node.WorldPosition = worldPosition;
        flier.Node.SetScale(0);
        flier._landedCallback = onLanded;
        return flier;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        FlyingObjects.Add(this);
    }

    protected override void UpdateTick()
    {
        if (_taskStripMovement != Vector2.Zero)
            Node.WorldPosition -= _taskStripMovement;
        _taskStripMovement = Vector2.Zero;
    }

    /// <summary>When a customer leaves, the strip moves up while the pieces are in the air, and takes them along.</summary>
    protected override void LateUpdate()
    {
        if (_taskStripTarget is not var (icon, place) || !icon.IsAlive())
            return;
        _taskStripMovement = GetTargetPosition(icon) - place;
        Node.WorldPosition += _taskStripMovement;
    }

    protected override void OnDestroy()
    {
        FlyingObjects.Remove(this);
        base.OnDestroy();
        if (_carriedCurrency is var (pocket, amount))
            CurrentGame.CurrencyCounters?.RemoveLostPiece(pocket, amount);
        // Its set ends without it, unless the whole screen is going.
        if (_landedCallback is { } landed && MasterController.Instance is { } master)
            Tween.CallAfter(0, () => RewardLayer.RunIfLayerExists(landed), master.Node);
    }

    protected void ShowReward(RewardEntry reward)
    {
        Picture.Sprite = reward.Sprite;
        AmountText?.Text = reward.Caption;
    }

    /// <summary>Currency flies in several small pieces, and coins spin.</summary>
    protected void ShowCurrencyPiece(Sprite? sprite)
    {
        Picture.Sprite = sprite;
        Picture.Node.SetScale(CurrencyPieceScale);
        if (sprite == new CounterCurrency(CollectableType.Coin).Sprite)
            CoinSpinAnimation.StartAnimation();
    }

    /// <summary>What the piece brings to a counter, which must not wait for it if it gets lost.</summary>
    protected void SetCarriedCurrency(CounterCurrency currency, int amount) => _carriedCurrency = (currency, amount);

    protected void StartFlight(Func<Task> playFlight, Action landingEffect)
    {
        _landingEffect = landingEffect;
        RunFlight(playFlight).FireAndForget();
    }

    protected Task PlayLoop(AnimationLoop loop, Vector2 target = default) =>
        loop.StartAnimationTowards(Node, target).WaitForEnd(DestroyToken);

    protected Task Wait(float seconds) => seconds > 0 ? Async.Delay(seconds, DestroyToken) : Task.CompletedTask;

    /// <summary>Pops up with a burst and lingers for a moment, so that the player sees what was won.</summary>
    protected async Task AppearAndLinger(AnimationLoop appearLoop, AnimationLoop lingerLoop, float delaySeconds)
    {
        await Wait(delaySeconds);
        Glow?.SetActive(true);
        await PlayLoop(appearLoop);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
        Effects.Play("CollectSparks", Node.WorldPosition);
        await PlayLoop(lingerLoop);
        _ = Glow?.ScaleTo(0, 0.2f);
        _ = AmountText?.Node.ScaleTo(0, 0.2f);
    }

    /// <summary>A strip's icon may be out of view, a swipe away: then the piece slips out over the edge behind which it waits.</summary>
    protected async Task FlyTo(Node? target, AnimationLoop loop)
    {
        if (!target.IsAlive())
            return;
        Trail?.SetActive(true);
        if (target.GetComponentInParents<TaskStripElement>() is null)
        {
            await PlayLoop(loop, target.WorldRect.Center);
            return;
        }
        _taskStripTarget = (target, GetTargetPosition(target));
        await PlayLoop(loop, GetTargetPosition(target));
        _taskStripTarget = null;
        _taskStripMovement = Vector2.Zero;
        if (target.IsAlive())
            Node.WorldPosition = GetTargetPosition(target);
    }

    /// <summary>A place near the flier, at most so many world units away on either axis.</summary>
    protected Vector2 GetRandomNearbyPosition(float maxDistance) =>
        Node.WorldPosition
        + new Vector2(Rng.PickCosmeticInRange(-maxDistance, maxDistance), Rng.PickCosmeticInRange(-maxDistance, maxDistance));

    protected void PlayHitBurst() => Effects.Play("HitBurst", Node.WorldPosition);

    private static Vector2 GetTargetPosition(Node target)
    {
        var center = target.WorldRect.Center;
        var view = Camera.CurrentVisibleArea;
        return center with { X = Math.Clamp(center.X, view.Min.X - OffscreenMargin, view.Max.X + OffscreenMargin) };
    }

    private async Task RunFlight(Func<Task> playFlight)
    {
        try
        {
            await playFlight();
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
        }

        FinishFlight();
    }

    private void FinishFlight()
    {
        var landingEffect = _landingEffect;
        var onLanded = _landedCallback;
        _landingEffect = null;
        _landedCallback = null;
        _carriedCurrency = null;
        if (landingEffect is null)
            return;
        Log.RunAndLogErrors(landingEffect);
        Node.Destroy();
        onLanded?.Invoke();
    }
}
