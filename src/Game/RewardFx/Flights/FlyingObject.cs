namespace RibbonRoom;

/// <summary>
/// The base class of all rewards that fly across the screen. Its landing callback is always called, even if the animation fails.
/// </summary>
public abstract class FlyingObject : GameComponent
{
    private const float CurrencyPieceScale = 0.62f,
        OffscreenMargin = 0.5f;

    public Picture Picture = null!;

    /// <summary>Rotates the picture if it is a coin.</summary>
    public SpriteSheetAnimation CoinSpinAnimation = null!;
    public Label? AmountText;

    /// <summary>The plate and light behind a reward before it flies.</summary>
    public Node? Glow;

    /// <summary>The sparks behind the reward while it flies.</summary>
    public Node? Trail;

    private static readonly PerGame<List<FlyingObject>> FlyingObjects = new(static () => []);

    private Action? _landingEffect,
        _landedCallback;

    /// <summary>The icon on the task strip that this object flies to, and the icon's position when the flight started.</summary>
    private (Node Icon, Vector2 StartPosition)? _followedTaskStripTarget;
    private Vector2 _targetMovementOnTaskStrip;
    private (CurrencyKind Currency, int Amount)? _carriedCurrency;
    private bool _isFlightStarted;

    public static int FlyingObjectCount => FlyingObjects.Value.Count;

    /// <summary>Ends all flights without further animation. Their rewards arrive immediately.</summary>
    public static void FinishAllFlights() => FlyingObjects.Value.ToList().ForEach(flier => flier.FinishFlightOnce());

    public static T Create<T>(Node parent, Vector2 worldPosition, Action? onLanded = null)
        where T : FlyingObject
    {
        var flier = ViewFactory.Create<T>(typeof(T).Name, parent);
        flier.Node.WorldPosition = worldPosition;
        flier.Node.SetScale(0);
        flier._landedCallback = onLanded;
        return flier;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        FlyingObjects.Value.Add(this);
    }

    /// <summary>If an error has prevented the flight, destroys this object, which then counts as landed.</summary>
    protected override void OnStart()
    {
        base.OnStart();
        if (!_isFlightStarted)
            Node.Destroy();
    }

    protected override void UpdateEveryFrame()
    {
        if (_targetMovementOnTaskStrip != Vector2.Zero)
            Node.WorldPosition -= _targetMovementOnTaskStrip;
        _targetMovementOnTaskStrip = Vector2.Zero;
    }

    /// <summary>The task strip can scroll during the flight, so the piece moves by the same distance as its target.</summary>
    protected override void LateUpdate()
    {
        if (_followedTaskStripTarget is not var (icon, startPosition) || !icon.IsAlive())
            return;
        _targetMovementOnTaskStrip = GetTargetPosition(icon) - startPosition;
        Node.WorldPosition += _targetMovementOnTaskStrip;
    }

    protected override void OnDestroy()
    {
        FlyingObjects.Value.Remove(this);
        base.OnDestroy();
        if (_carriedCurrency is var (currency, amount))
            CurrentGame.CurrencyCounters?.AddRewardOfCanceledFlight(currency, amount);
        // Also reports the landing if the object is destroyed early, because the next group of rewards waits for it.
        if (_landedCallback is { } landed && GameRoot.Instance is { } gameRoot)
            Tween.CallAfter(0, () => FlyingRewardsLayer.RunIfLayerExists(landed), gameRoot.Node);
    }

    protected void ShowReward(RewardEntry reward)
    {
        Picture.Sprite = reward.Sprite;
        AmountText?.Text = reward.AmountText;
    }

    /// <summary>Shows a small currency piece. Coins spin.</summary>
    protected void ShowCurrencyPiece(Sprite? sprite)
    {
        Picture.Sprite = sprite;
        Picture.Node.SetScale(CurrencyPieceScale);
        if (sprite == new CurrencyKind(CollectableType.Coin).Sprite)
            CoinSpinAnimation.StartAnimation();
    }

    /// <summary>Stores the amount that this piece will add to its counter. The counter gets it even if the piece is destroyed.</summary>
    protected void SetCarriedCurrency(CurrencyKind currency, int amount) => _carriedCurrency = (currency, amount);

    protected void StartFlight(Func<Task> playFlight, Action landingEffect)
    {
        _landingEffect = landingEffect;
        _isFlightStarted = true;
        RunFlight(playFlight).FireAndForget();
    }

    protected Task PlayAnimation(AnimationPreset animation, Vector2 targetPosition = default) =>
        animation.StartAnimation(Node, targetPosition).WaitForEnd(DestroyToken);

    protected Task Wait(float seconds) => seconds > 0 ? Async.Delay(seconds, DestroyToken) : Task.CompletedTask;

    /// <summary>Shows the reward for a moment before it flies.</summary>
    protected async Task AppearAndLinger(AnimationPreset appearAnimation, AnimationPreset lingerAnimation, float delaySeconds)
    {
        await Wait(delaySeconds);
        Glow?.SetActive(true);
        await PlayAnimation(appearAnimation);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
        VisualEffects.Play("CollectSparks", Node.WorldPosition);
        await PlayAnimation(lingerAnimation);
        _ = Glow?.ScaleTo(0, 0.2f);
        _ = AmountText?.Node.ScaleTo(0, 0.2f);
    }

    /// <summary>
    /// Flies to the target. If the target on the task strip is scrolled out of view, the piece leaves the screen on the side of the target.
    /// </summary>
    protected async Task FlyTo(Node? target, AnimationPreset flyAnimation)
    {
        if (!target.IsAlive())
            return;
        Trail?.SetActive(true);
        if (target.GetComponentInParents<TaskStripEntry>() is null)
        {
            await PlayAnimation(flyAnimation, target.WorldRect.Center);
            return;
        }
        await FlyToTaskStrip(target, flyAnimation);
    }

    /// <summary>Returns a random position near this object, at most this many world units away on each axis.</summary>
    protected Vector2 GetRandomNearbyPosition(float maxDistance) =>
        Node.WorldPosition
        + new Vector2(Rng.PickInRangeForVisualEffect(-maxDistance, maxDistance), Rng.PickInRangeForVisualEffect(-maxDistance, maxDistance));

    protected void PlayLandingBurst() => VisualEffects.Play("HitBurst", Node.WorldPosition);

    private static Vector2 GetTargetPosition(Node target)
    {
        var center = target.WorldRect.Center;
        var view = Camera.CurrentVisibleArea;
        return center with { X = Math.Clamp(center.X, view.Min.X - OffscreenMargin, view.Max.X + OffscreenMargin) };
    }

    private async Task FlyToTaskStrip(Node target, AnimationPreset flyAnimation)
    {
        _followedTaskStripTarget = (target, GetTargetPosition(target));
        await PlayAnimation(flyAnimation, GetTargetPosition(target));
        _followedTaskStripTarget = null;
        _targetMovementOnTaskStrip = Vector2.Zero;
        if (target.IsAlive())
            Node.WorldPosition = GetTargetPosition(target);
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

        FinishFlightOnce();
    }

    private void FinishFlightOnce()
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
