public sealed partial class DebugOptions
{
    private const string TutorialMenuGroup = "02-Tutorial";

    /// <summary>The first tutorial step that the options mark as completed or not completed.</summary>
    [Option(TutorialMenuGroup)]
    public int TutorialNoStart { get; set; } = 1;

    /// <summary>
    /// The last tutorial step that the options mark as completed or not completed. Options for a single step use this step.
    /// </summary>
    [Option(TutorialMenuGroup)]
    public int TutorialNoEnd { get; set; } = 160;

    /// <summary>
    /// Both ends belong to the range, and the same helper serves completing and removing.
    /// </summary>
    [Option(TutorialMenuGroup)]
    public void CompleteTutorialStepRange() => CompleteOrRemoveTutorialSteps(shouldRemove: false);

    [Option(TutorialMenuGroup)]
    public void RemoveCompletedTutorialStepRange() => CompleteOrRemoveTutorialSteps(shouldRemove: true);

    [Option(TutorialMenuGroup)]
    public void LogTutorialCompletion()
    {
        ThrowIfTutorialStepInvalid();
        // Comparing with true turns a missing player into false, so without a player the step is
        // logged as not completed.
        var isCompleted = CurrentGame.Player?.IsTutorialStepCompleted(TutorialNoEnd) == true;
        LogManager.LogDebugPanelMessage($"Tutorial {TutorialNoEnd} is {(isCompleted ? "" : "not ")}completed!");
    }

    /// <summary>Opens the step even if another tutorial has just ended, or logs why it cannot open.</summary>
    [Option(TutorialMenuGroup)]
    public void TriggerTutorial()
    {
        ThrowIfTutorialStepInvalid();
        // Forgets the last lesson and the topic closings, so that a tutorial that has just ended
        // does not hold this step back.
        CurrentGame.Player?.LastLesson = null;
        CurrentGame.Player?.TutorialTopicClosings.Clear();
        // The reason is looked up before the request, because a step that is already active would
        // be reported as open. A reason found is only logged; the request below goes out either
        // way.
        if (FindTutorialBlockReason((TutorialStepId)TutorialNoEnd) is { } reason)
            LogManager.LogDebugPanelWarning($"Tutorial {TutorialNoEnd} does not open: {reason}");
        Tutorials.RequestStep((TutorialStepId)TutorialNoEnd);
    }

    /// <summary>
    /// The format D prints the number of the step's enum value instead of its name.
    /// </summary>
    [Option(TutorialMenuGroup)]
    public void LogTutorialStatus() =>
        LogManager.LogDebugPanelWarning(
            Tutorials.ActiveStep is { } step ? $"Tutorial is active! Active Tutorial Index => {step.Id:D}" : "Tutorial is not active!"
        );

    /// <summary>
    /// The first matching case wins, so the order decides which reason is told. A missing step is
    /// caught first, as the later cases need one. Completed steps come before the precondition
    /// case, because IsUnlockedAndNotCompleted would by its name reject them too and the message
    /// would then blame the precondition. Null means that no reason was found.
    /// </summary>
    private static string? FindTutorialBlockReason(TutorialStepId tutorialStep) =>
        TutorialController.Instance.Steps.Find(tutorialStep) switch
        {
            null => "it is not scripted",
            { } step when step.IsMarkedCompleted() => "it is completed",
            { } step when !step.IsUnlockedAndNotCompleted() => $"{step.Config.Precondition:D} comes first",
            _ when Tutorials.ActiveStep is { } openStep => $"{openStep.Id:D} is open",
            { IsRequiredScreenShown: false } => "it belongs to the other screen",
            { } step when !step.IsConditionMetAndTargetOnScreen() => "it has nothing to point at",
            { } step when !step.CanBeShownNow() => "a popup is open",
            _ => null,
        };

    private void CompleteOrRemoveTutorialSteps(bool shouldRemove)
    {
        if (TutorialNoStart < 1 || TutorialNoEnd < 1)
            throw new CheatRefusedException("completed tutorial no invalid!");
        // The end is included: 3 to 5 gives a count of 5 - 3 + 1 = 3, so steps 3, 4 and 5. If the
        // end lies before the start, as with 5 to 2, the count is -2 and Math.Max makes it 0,
        // because Range throws on a negative count. The list is then empty.
        List<int> steps = [.. Enumerable.Range(TutorialNoStart, Math.Max(0, TutorialNoEnd - TutorialNoStart + 1))];
        PlayerCheats.SetTutorialsCompleted(steps, !shouldRemove);
    }

    /// <summary>
    /// Guards the options for a single step, which use TutorialNoEnd; TutorialNoStart is not looked
    /// at.
    /// </summary>
    private void ThrowIfTutorialStepInvalid()
    {
        if (TutorialNoEnd < 1)
            throw new CheatRefusedException("Completed tutorial no index isinvalid!");
    }
}
