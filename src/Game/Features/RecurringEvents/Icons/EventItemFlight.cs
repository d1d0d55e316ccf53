namespace RibbonRoom;

/// <summary>
/// Flies an item that was exchanged for points to the event's icon. The item bursts into pieces, which fly one after another.
/// </summary>
public class EventItemFlight : Component
{
    private const float SecondsBetweenPieces = 0.06f,
        MinArcHeight = 0.6f,
        ScaleReductionInFlight = 0.35f;

    /// <summary>The smallest and largest distance by which the pieces scatter, in world units.</summary>
    public Vector2 ScatterRangeX = new(0.3f, 1.2f),
        ScatterRangeY = new(-0.4f, 1.1f);
    public float ScatterSeconds = 0.28f,
        FlightSeconds = 0.55f;

    /// <summary>The height of the flight's arc, for each unit of horizontal distance.</summary>
    public float ArcHeightPerUnit = 0.35f;

    public float SpinCount = 1;

    /// <summary>If true, pieces point in the direction of their flight instead of rotating.</summary>
    public bool FacesFlightDirection;
    public string PieceViewName = "RecurringEventCurrencyPiece";

    private RecurringEventHandlerBase _handler = null!;
    private TaskStripController? _taskStrip;
    private Node? _flightTargetNode;
    private int _pointsShownAfterFlight,
        _itemLevel,
        _flyingPieceCount;

    /// <summary>
    /// Shrinks the item and flies its pieces to the icon. Until the last piece has arrived, the task strip keeps the icon in view and can't
    /// be scrolled.
    /// </summary>
    /// <param name="handler">The event, which has already counted the item's points.</param>
    public static void FlyToIcon(RecurringEventHandlerBase handler, BoardItemData item, Vector2 from)
    {
        var viewName = (handler as IEventWithItemFlight)?.GetItemFlightViewName() ?? "RecurringEventCurrencyFlight";
        var flight = ViewFactory.Create<EventItemFlight>(viewName, RewardLayer.LayerNode);
        flight._handler = handler;
        flight._pointsShownAfterFlight = handler.PointsInCurrentStep;
        flight._itemLevel = item.Level;
        if (handler.TaskStripIcon is { } icon)
        {
            flight._flightTargetNode = icon.GetFlightTarget();
            flight._taskStrip = CurrentGame.ShownBoard!.TaskStripController;
            flight._taskStrip.StartTemporaryScrollToEntry(icon.Node);
        }
        flight.ShrinkItemAndFlyPieces(item, from).FireAndForget();
    }

    private void FlyPieces(Vector2 from)
    {
        var sprite = (_handler as IEventWithCurrencyItems)?.GetLevel1CurrencyItemImage();
        _flyingPieceCount = _handler.GetPieceCountForItemFlight(_itemLevel);
        for (var i = 0; i < _flyingPieceCount; i++)
            FlyPiece(from, sprite, i).FireAndForget();
    }

    protected override void OnDestroy()
    {
        // Makes the task strip scrollable again, even if some pieces never arrived.
        _taskStrip?.EndTemporaryScrollToEntry();
        base.OnDestroy();
    }

    private async Task ShrinkItemAndFlyPieces(BoardItemData item, Vector2 from)
    {
        var shrinkingItem = ViewFactory.Create(PieceViewName, Node);
        shrinkingItem.GetComponentInChildren<Picture>()!.Sprite = item.Image;
        shrinkingItem.WorldPosition = from;
        shrinkingItem.SetScale(1.3f);
        VisualEffects.Play("CollectSparks", from);
        var shrinking = AnimationPreset
            .GetByName(RecurringEventContentReader.SharedConfig.CurrencyScaleDownAnim)
            .StartAnimation(shrinkingItem)
            .OnComplete(shrinkingItem.Destroy);
        await Async.Delay(shrinking.Duration / 2, DestroyToken);
        if (_flightTargetNode.IsAlive())
            FlyPieces(from);
        else
            Node.Destroy();
    }

    private async Task FlyPiece(Vector2 from, Sprite? sprite, int pieceIndex)
    {
        var piece = ViewFactory.Create(PieceViewName, Node);
        piece.GetComponentInChildren<Picture>()!.Sprite = sprite;
        await ScatterPiece(piece, from);
        await Async.Delay(pieceIndex * SecondsBetweenPieces, DestroyToken);
        await FlyPieceToTarget(piece, from);
        OnPieceArrived(piece, isFirst: pieceIndex == 0);
    }

    private Task ScatterPiece(Node piece, Vector2 from)
    {
        piece.WorldPosition = from;
        piece.SetScale(0);
        var scatteredPosition = from + PickScatterOffset();
        _ = piece.ScaleTo(1, ScatterSeconds).SetEase(Ease.OutBack);
        return piece.Move(scatteredPosition, ScatterSeconds).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
    }

    private async Task FlyPieceToTarget(Node piece, Vector2 from)
    {
        var start = piece.WorldPosition;
        var arcHeight = Math.Abs(_flightTargetNode!.WorldPosition.X - from.X) * ArcHeightPerUnit + MinArcHeight;
        var spinDegrees = (_flightTargetNode.WorldPosition.X < start.X ? 360 : -360) * SpinCount;
        await Tween.AnimateValue(0, 1, FlightSeconds, MovePiece, piece).SetEase(Ease.InSine).WaitForEnd(DestroyToken);

        void MovePiece(float flightFraction)
        {
            // The target's position is read again in each frame, because the task strip may still be scrolling to the icon.
            var end = _flightTargetNode.IsAlive() ? _flightTargetNode.WorldPosition : start;
            var heightOnArc = 4 * flightFraction * (1 - flightFraction) * arcHeight;
            piece.WorldPosition = Vector2.Lerp(start, end, flightFraction) + new Vector2(0, heightOnArc);
            var verticalSpeedOnArc = 4 * (1 - 2 * flightFraction) * arcHeight;
            var flightDirection = end - start + new Vector2(0, verticalSpeedOnArc);
            piece.Rotation = FacesFlightDirection
                ? MathF.Atan2(flightDirection.Y, flightDirection.X) / Maths.DegreesToRadians
                : spinDegrees * flightFraction;
            piece.SetScale(1 - ScaleReductionInFlight * flightFraction);
        }
    }

    private Vector2 PickScatterOffset()
    {
        var side = Rng.PickInRangeForVisualEffect(0, 1) > 0.5f ? 1 : -1;
        var x = Rng.PickInRangeForVisualEffect(ScatterRangeX.X, ScatterRangeX.Y) * side;
        var y = Rng.PickInRangeForVisualEffect(ScatterRangeY.X, ScatterRangeY.Y);
        return new(x, y);
    }

    private void OnPieceArrived(Node piece, bool isFirst)
    {
        piece.Destroy();
        var hitStrength = (_handler as IEventWithIconHitByItems)?.GetHitStrength(_itemLevel) ?? 0;
        if (isFirst)
            _handler.TaskStripIcon?.PlayArrivalSoundAndShowPoints(_pointsShownAfterFlight, hitStrength);
        _handler.TaskStripIcon?.OnFlyingPieceArrived();
        _flyingPieceCount--;
        if (_flyingPieceCount == 0)
            Node.Destroy();
    }
}
