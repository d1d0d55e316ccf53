namespace RibbonRoom;

using Status = ItemPointerInput.InteractionStatus;

public sealed partial class TutorialController
{
    private readonly List<Button> _disabledButtons = [];
    private bool _isItemInputRestricted;
    private float _remainingInputBlockSeconds;

    /// <summary>Gives the allowed items this interaction status, and disables all other items.</summary>
    public void RestrictInputToItems(Status status, params IEnumerable<ItemController?> allowedItems)
    {
        _isItemInputRestricted = true;
        var allowed = allowedItems.ToHashSet();
        foreach (var item in BoardController.Items)
            item.PointerInput.SetInteractionStatus(allowed.Contains(item) ? status : Status.TUTORIAL_NONCLICKABLE);
    }

    public void DisableAllItems() => RestrictInputToItems(Status.TUTORIAL_NONCLICKABLE);

    /// <summary>Disables the buttons in these nodes. The buttons look the same, and items can still be dropped on them.</summary>
    public void BlockButtonPresses(params IEnumerable<Node> parents)
    {
        foreach (var button in parents.SelectMany(node => node.GetComponentsInChildren<Button>()).Where(button => button.Enabled))
        {
            button.Enabled = false;
            _disabledButtons.Add(button);
        }
    }

    private void EnableItemsAndButtons()
    {
        foreach (var button in _disabledButtons.Where(button => button.IsAlive()))
            button.Enabled = true;
        _disabledButtons.Clear();
        if (!_isItemInputRestricted)
            return;
        _isItemInputRestricted = false;
        // Leaves the items unchanged while a popup is open, because the popup enables them when it closes.
        var willPopupEnableItems = PopupManager.IsAnyPopupActive();
        if (willPopupEnableItems)
            return;
        foreach (var item in BoardController.Items)
            item.PointerInput.SetInteractionStatus(Status.ACTIVE);
    }

    /// <summary>True if taps are ignored for the moment, because a step is about to open.</summary>
    public bool IsInputBlocked => _remainingInputBlockSeconds > 0;

    /// <summary>
    /// Ignores taps until a step opens, but at most for this time. When the time is over, the next intro step is requested.
    /// </summary>
    public void BlockInput(float seconds) => _remainingInputBlockSeconds = Math.Max(_remainingInputBlockSeconds, seconds);

    private void UpdateInputBlock()
    {
        _secondsBeforeNextStep -= Time.DeltaSeconds;
        if (!IsInputBlocked)
            return;
        _remainingInputBlockSeconds -= Time.DeltaSeconds;
        if (!IsInputBlocked && _requestedSteps.Count == 0)
            RequestNextIntroStep();
    }

    // Ignores taps while a requested step waits for the board to become idle. Otherwise a player who taps quickly would keep the board
    // busy.
    private void BlockInputUntilBoardIsIdle()
    {
        var isAnyRequestReady = _requestedSteps.Exists(step =>
            Topics.CanStart(step.MainStepOfTutorialTopic) && step.IsConditionMetAndTargetOnScreen()
        );
        if (isAnyRequestReady)
            BlockInput(2 * Time.DeltaSeconds);
    }
}
