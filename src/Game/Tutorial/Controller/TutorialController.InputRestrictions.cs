namespace RibbonRoom;

public sealed partial class TutorialController
{
    private float _remainingInputBlockSeconds;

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
