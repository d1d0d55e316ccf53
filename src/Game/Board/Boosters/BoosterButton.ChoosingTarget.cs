/*
 * Starts the choice of a target for the booster, or opens a popup with the reason why it cannot be
 * used, and sets the button's look during the choice.
 */
namespace RibbonRoom;

public partial class BoosterButton
{
    /// <summary>
    /// Null means that the board lacks space, while an empty list means that no item suits the
    /// booster; StartChoosingTarget picks its message by this difference.
    /// </summary>
    public List<BoardPositionEntity>? FindTargetPositions(out string reasonKeySuffix) =>
        BoosterData.FindTargetPositions(_board.SavedBoard, _board.BoardData, out reasonKeySuffix);

    /// <summary>
    /// Searches the targets anew, so the answer holds for the board as it is now, such as after a
    /// booster's flight.
    /// </summary>
    public bool CanBeUsedOn(ItemEntity item) => FindTargetPositions(out _)?.Exists(position => position.Index == item.BoardIndex) == true;

    public void StartChoosingTarget()
    {
        var targets = FindTargetPositions(out var keySuffix);
        if (targets is { Count: > 0 })
        {
            EventBus<BoardEvents.BoosterTargetingChanged>.Raise(new(this, targets, IsChoosingTarget: true, BoosterEntity));
            _board.Tutorial.NotifyThatStepIsDone(BoosterData.ButtonTutorialStep);
            return;
        }
        var isBoardTooFull = targets == null;
        var reason = isBoardTooFull ? Localizer.GetText("key_boosternotenoughspace") : BoosterData.GetNotUsableReason(keySuffix);
        PopupManager.Open<BoosterNotUsablePopup>(popup => popup.Initialize(BoosterData, this, reason));
    }

    /// <summary>
    /// During the choice of an item, the button is shown above the popup's dark background, so that a second click can cancel the choice.
    /// </summary>
    public void SetChoosingTarget(bool isChoosing)
    {
        IsChoosingTarget = isChoosing;
        SetParticlesVisible(isChoosing);
        if (isChoosing)
            SortingLayerManager.SetSortingOrder(Node, SortingOrderWhileChoosingTarget);
        else
            SortingLayerManager.SetLayerAndOrder(Node, _defaultLayerAndOrder);
    }
}
