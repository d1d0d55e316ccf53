// What has been taught.
public sealed partial class DebugOptions
{
    private const string TutorialSteps = "02-Tutorial";

    /// <summary>The first step of a range.</summary>
    [Option(TutorialSteps)]
    public int TutorialNoStart { get; set; } = 1;

    /// <summary>Its last, and the one step of the buttons for a single one.</summary>
    [Option(TutorialSteps)]
    public int TutorialNoEnd { get; set; } = 160;

    /// <summary>
    /// Shares its path with the remove button; the flag alone tells them apart.
    /// </summary>
    [Option(TutorialSteps)]
    public void CompleteTutorialStepRange() => ChangeTutorialSteps(remove: false);

    [Option(TutorialSteps)]
    public void RemoveCompletedTutorialStepRange() => ChangeTutorialSteps(remove: true);

    [Option(TutorialSteps)]
    public void LogTutorialCompletion()
    {
        CheckTutorialStep();
        // A null player does not equal true, so the message then says "not completed".
        var isCompleted = CurrentGame.Player?.IsTutorialStepCompleted(TutorialNoEnd) == true;
        LogManager.LogPanel($"Tutorial {TutorialNoEnd} is {(isCompleted ? "" : "not ")}completed!");
    }

    /// <summary>Opens the step now, however short ago the last one was, or warns why it does not.</summary>
    [Option(TutorialSteps)]
    public void TriggerTutorial()
    {
        CheckTutorialStep();
        // Clears the memory of the last lesson before asking for a reason, so that the pause after
        // it does not delay this step.
        CurrentGame.Player?.LastLesson = null;
        // Asked before the start, since a step that is already active would itself be named as the
        // open one. A warning does not end the method: Start is called in both cases.
        if (WhyTutorialWaits((TutorialIndex)TutorialNoEnd) is { } reason)
            LogManager.LogPanelWarning($"Tutorial {TutorialNoEnd} does not open: {reason}");
        Lessons.Start((TutorialIndex)TutorialNoEnd);
    }

    [Option(TutorialSteps)]
    public void LogTutorialStatus() =>
        LogManager.LogPanelWarning(
            TutorialController.Instance.ActiveTutorial is { } step
                ? $"Tutorial is active! Active Tutorial Index => {step.Index:D}"
                : "Tutorial is not active!"
        );

    /// <summary>
    /// Goes from lasting obstacles to passing ones and returns the first that applies: no script,
    /// already completed, precondition missing, another tutorial open, wrong screen, no target,
    /// popup. Testers therefore see one reason at a time, and solving it may reveal the next. Null
    /// means that none of them applies.
    /// </summary>
    private static string? WhyTutorialWaits(TutorialIndex index)
    {
        var tutorial = TutorialController.Instance;
        // The null case has to stay on top, because the cases below it call methods on the step.
        // ActiveIndex is read only after IsActiveTutorialExists has said yes.
        return tutorial.GetTutorialStep(index) switch
        {
            null => "it is not scripted",
            { } step when step.IsCompletedSaved() => "it is completed",
            { } step when !step.IsNonCompletedAndPreconditionSatisfied() => $"{step.Config.Precondition:D} comes first",
            _ when tutorial.IsActiveTutorialExists() => $"{tutorial.ActiveIndex:D} is open",
            { IsOnItsScreen: false } => "it belongs to the other screen",
            { } step when !step.IsReadyToOpen() => "it has nothing to point at",
            { } step when !step.IsOnStage() => "a popup is open",
            _ => null,
        };
    }

    private void ChangeTutorialSteps(bool remove)
    {
        if (TutorialNoStart < 1 || TutorialNoEnd < 1)
            throw new CheatRefusedException("completed tutorial no invalid!");
        // The count includes both ends: the initial 1 and 160 give 160 steps. A reversed range
        // such as 10 to 4 gives -5, which is raised to 0, so the list is empty instead of Range
        // throwing.
        List<int> steps = [.. Enumerable.Range(TutorialNoStart, Math.Max(0, TutorialNoEnd - TutorialNoStart + 1))];
        // The flag is turned round, because SetTaught takes whether the steps count as taught, not
        // whether to remove them.
        PlayerCheats.SetTaught(steps, !remove);
    }

    /// <summary>
    /// Looks at the end number alone, as the single-step buttons ignore the start.
    /// </summary>
    private void CheckTutorialStep()
    {
        if (TutorialNoEnd < 1)
            throw new CheatRefusedException("Completed tutorial no index isinvalid!");
    }
}
