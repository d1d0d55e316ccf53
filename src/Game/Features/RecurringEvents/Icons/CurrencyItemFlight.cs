namespace RibbonRoom;

/// <summary>
/// Carries a cashed-in item to its event's icon: it bursts into pieces, and these fly over one after another. An event styles the flight in a
/// view of its own, or derives from it.
/// </summary>
public class CurrencyItemFlight : Component
{
    /// <summary>How far the pieces scatter, in world units: sideways, and up or down.</summary>
    public Vector2 ScatterRangeX = new(0.3f, 1.2f),
        ScatterRangeY = new(-0.4f, 1.1f);
    public float ScatterSeconds = 0.28f,
        FlightSeconds = 0.55f;

    /// <summary>The height of a flight's arc for each unit that it goes sideways.</summary>
    public float ArcHeightPerUnit = 0.35f;

    /// <summary>Turns on the way.</summary>
    public float SpinCount = 1;

    /// <summary>A piece flies with its right side ahead, and does not turn otherwise.</summary>
    public bool FacesFlightDirection;
    public string PieceViewName = "RecurringEventCurrencyPiece";

    private RecurringEventHandlerBase _handler = null!;
    private TaskStripController? _taskStrip;
    private Node? _target;
    private int _newProgress,
        _itemLevel,
        _flyingPieceCount;

    /// <summary>The item shrinks, and halfway its pieces are off. The strip shows the icon and holds still until the last has arrived.</summary>
    /// <param name="handler">The event, which has counted the item already.</param>
    /// <param name="item">What was cashed in.</param>
    /// <param name="from">Its place in the world.</param>
    public static void FlyToIcon(RecurringEventHandlerBase handler, BoardItemData item, Vector2 from)
    {
        var viewName = (handler as ICurrencyFlightHandler)?.GetCurrencyFlightViewName() ?? "RecurringEventCurrencyFlight";
        var flight = Views.Create<CurrencyItemFlight>(viewName, RewardLayer.LayerNode);
        flight._handler = handler;
        flight._newProgress = handler.Progress;
        flight._itemLevel = item.Level;
        if (handler.TaskStripIcon is { } icon)
        {
            flight._target = icon.GetFlightTarget();
            flight._taskStrip = CurrentGame.ShownBoard!.TaskStripController;
            flight._taskStrip.StartTemporaryFocus(icon.Node);
        }
        flight.ShrinkItem(item, from).FireAndForget();
    }

    /// <summary>Sends the pieces off.</summary>
    private void ScatterPieces(Vector2 from)
    {
        var sprite = (_handler as IItemCurrencyHandler)?.GetLevel1CurrencyImage();
        _flyingPieceCount = _handler.GetFlyingPieceCount(_itemLevel);
        for (var i = 0; i < _flyingPieceCount; i++)
            FlyPiece(from, sprite, i).FireAndForget();
    }

    protected override void OnDestroy()
    {
        // Whatever became of the pieces, the strip must not stay locked.
        _taskStrip?.EndTemporaryFocus();
        base.OnDestroy();
    }

    private async Task ShrinkItem(BoardItemData item, Vector2 from)
    {
        var ghost = Views.Create(PieceViewName, Node);
        ghost.GetComponentInChildren<Picture>()!.Sprite = item.Image;
        ghost.WorldPosition = from;
        ghost.SetScale(1.3f);
        Effects.Play("CollectSparks", from);
        var shrinking = AnimationLoop
            .Named(RecurringEventContentReader.SharedConfig.CurrencyScaleDownAnim)
            .StartAnimation(ghost)
            .OnComplete(ghost.Destroy);
        await Async.Delay(shrinking.Duration / 2, DestroyToken);
        if (_target.IsAlive())
            ScatterPieces(from);
        else
            Node.Destroy();
    }

    private async Task FlyPiece(Vector2 from, Sprite? sprite, int index)
    {
        var piece = Views.Create(PieceViewName, Node);
        piece.GetComponentInChildren<Picture>()!.Sprite = sprite;
        piece.WorldPosition = from;
        piece.SetScale(0);
        var side = Rng.PickCosmeticInRange(0, 1) > 0.5f ? 1 : -1;
        var scatterX = Rng.PickCosmeticInRange(ScatterRangeX.X, ScatterRangeX.Y) * side;
        var scatterY = Rng.PickCosmeticInRange(ScatterRangeY.X, ScatterRangeY.Y);
        _ = piece.ScaleTo(1, ScatterSeconds).SetEase(Ease.OutBack);
        await piece.Move(from + new Vector2(scatterX, scatterY), ScatterSeconds).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
        await Async.Delay(index * 0.06f, DestroyToken);

        var start = piece.WorldPosition;
        var arcHeight = Math.Abs(_target!.WorldPosition.X - from.X) * ArcHeightPerUnit + 0.6f;
        var spinDegrees = (_target.WorldPosition.X < start.X ? 360 : -360) * SpinCount;
        await Tween.AnimateValue(0, 1, FlightSeconds, MovePiece, piece).SetEase(Ease.InSine).WaitForEnd(DestroyToken);
        OnPieceArrived(piece, isFirst: index == 0);

        void MovePiece(float flightFraction)
        {
            // The icon may still be on its way into view.
            var end = _target.IsAlive() ? _target.WorldPosition : start;
            var heightOnArc = 4 * flightFraction * (1 - flightFraction) * arcHeight;
            piece.WorldPosition = Vector2.Lerp(start, end, flightFraction) + new Vector2(0, heightOnArc);
            var direction = end - start + new Vector2(0, 4 * (1 - 2 * flightFraction) * arcHeight);
            piece.Rotation = FacesFlightDirection
                ? MathF.Atan2(direction.Y, direction.X) / Maths.DegreesToRadians
                : spinDegrees * flightFraction;
            piece.SetScale(1 - 0.35f * flightFraction);
        }
    }

    private void OnPieceArrived(Node piece, bool isFirst)
    {
        piece.Destroy();
        var hitStrength = (_handler as IIconHitEffectHandler)?.GetHitStrength(_itemLevel) ?? 0;
        if (isFirst)
            _handler.TaskStripIcon?.AnimateHitAndPoints(_newProgress, hitStrength);
        _handler.TaskStripIcon?.OnPieceArrived();
        _flyingPieceCount--;
        if (_flyingPieceCount == 0)
            Node.Destroy();
    }
}
