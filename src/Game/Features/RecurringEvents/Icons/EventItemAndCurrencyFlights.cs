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
        var flight = ViewFactory.Create<EventItemFlight>(viewName, FlyingRewardsLayer.LayerNode);
        flight._handler = handler;
        flight._pointsShownAfterFlight = handler.Progress.PointsInCurrentStep;
        flight._itemLevel = item.Level;
        if (handler.TaskStripIcon is { } icon)
        {
            flight._flightTargetNode = icon.GetFlightTarget();
            flight._taskStrip = CurrentGame.TaskStrip!;
            flight._taskStrip.Scrolling.ScrollToEntryAndLock(icon.Node);
        }
        flight.ShrinkItemAndFlyPieces(item, from).FireAndForget();
    }

    private void FlyPieces(Vector2 from)
    {
        var sprite = (_handler as IEventWithCurrencyItems)?.GetLevel1CurrencyItemImage();
        var pieceCountByLevel = RecurringEventContentReader.SharedConfig.CurrencyCreationRewardPerLevel;
        _flyingPieceCount = pieceCountByLevel[Math.Min(_itemLevel, pieceCountByLevel.Count) - 1];
        for (var i = 0; i < _flyingPieceCount; i++)
            FlyPiece(from, sprite, i).FireAndForget();
    }

    protected override void OnDestroy()
    {
        // Makes the task strip scrollable again, even if some pieces never arrived.
        _taskStrip?.Scrolling.UnlockAndScrollBack();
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
        var hitStrength = (_handler as IEventWithIconReactingToItems)?.GetItemHitStrength(_itemLevel) ?? 0;
        if (isFirst)
            _handler.TaskStripIcon?.PlayArrivalSoundAndShowPoints(_pointsShownAfterFlight, hitStrength);
        _handler.TaskStripIcon?.OnFlyingPieceArrived();
        _flyingPieceCount--;
        if (_flyingPieceCount == 0)
            Node.Destroy();
    }
}

/// <summary>Shows newly gained currency of an event above the task strip, and then flies it to the event's icon.</summary>
public sealed class EventCurrencyFlight : Component
{
    public Picture CurrencyPicture = null!;
    public Label AmountText = null!;

    public float AmountDisplaySeconds = 0.45f;

    private TaskStripController? _taskStrip;
    private Action? _onDestroyed;

    /// <summary>Starts a flight. Until it has ended, the task strip keeps the icon in view and can't be scrolled.</summary>
    /// <param name="riseHeight">How far the currency first rises, in world units.</param>
    /// <param name="onEnded">Called exactly once, even if the flight can't start or is interrupted.</param>
    public static void FlyToIcon(
        RecurringEventTaskStripIcon icon,
        Sprite? sprite,
        int currencyAmount,
        Vector2 from,
        float riseHeight,
        Node target,
        Action onEnded
    )
    {
        if (FlyingRewardsLayer.LayerNode is not { } rewardLayer)
        {
            onEnded();
            return;
        }
        var flight = ViewFactory.Create<EventCurrencyFlight>(nameof(EventCurrencyFlight), rewardLayer);
        flight._onDestroyed = onEnded;
        flight.CurrencyPicture.Sprite = sprite;
        flight.AmountText.Text = $"+{NumberFormatter.Format(currencyAmount)}";
        flight._taskStrip = icon.Node.GetComponentInParents<TaskStripController>();
        flight._taskStrip?.Scrolling.ScrollToEntryAndLock(icon.Node);
        flight.ShowAmountAndFlyToTarget(from, riseHeight, target).FireAndForget();
    }

    protected override void OnDestroy()
    {
        _taskStrip?.Scrolling.UnlockAndScrollBack();
        var onDestroyed = _onDestroyed;
        _onDestroyed = null;
        Log.RunAndLogErrors(onDestroyed);
        base.OnDestroy();
    }

    private async Task ShowAmountAndFlyToTarget(Vector2 from, float riseHeight, Node target)
    {
        await RiseFromItem(from, riseHeight);
        await Async.Delay(AmountDisplaySeconds, DestroyToken);
        // If a popup has opened in the meantime, it covers the icon, so the currency disappears without flying there.
        var isIconCovered = PopupManager.IsAnyPopupActive();
        if (!isIconCovered)
            await FlyIntoTarget(target);
        Node.Destroy();
    }

    private Task RiseFromItem(Vector2 from, float riseHeight)
    {
        const float riseSeconds = 0.35f;
        Node.WorldPosition = from;
        Node.SetScale(0.3f);
        _ = Node.ScaleTo(1, riseSeconds).SetEase(Ease.OutBack);
        return Node.Move(from + new Vector2(0, riseHeight), riseSeconds).SetEase(Ease.OutCubic).WaitForEnd(DestroyToken);
    }

    private async Task FlyIntoTarget(Node target)
    {
        const float flightSeconds = 0.4f;
        _ = Node.ScaleTo(0.35f, flightSeconds).SetEase(Ease.InQuad);
        if (target.IsAlive())
            await Node.Move(target.WorldPosition, flightSeconds).SetEase(Ease.InBack).WaitForEnd(DestroyToken);
        if (target.IsAlive())
        {
            VisualEffects.Play("HitBurst", target.WorldPosition);
            SoundEffects.Play(SoundController.Sounds.SeasonPassIconHit);
        }
    }
}
