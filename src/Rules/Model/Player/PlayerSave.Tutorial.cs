namespace RibbonRoom;

public partial class PlayerSave
{
    private const int FirstHomeVisitTutorialStep = 14;

    public void CompleteTutorialStep(int stepNumber)
    {
        if (CompletedTutorialSteps.Contains(stepNumber))
            return;
        CompletedTutorialSteps.Add(stepNumber);
        EventRaiser.RequestPlayerDataSave();
    }

    public void CompleteTutorialStep(TutorialStepId step) => CompleteTutorialStep((int)step);

    /// <summary>Marks a tutorial step as completed, although the player has not played it.</summary>
    public void SkipTutorialStep(TutorialStepId step)
    {
        if (!IsTutorialStepCompleted(step) && !GetSkippedTutorialSteps().Contains((int)step))
            TutorialStepsToExclude.Add((int)step);
        CompleteTutorialStep(step);
    }

    public bool ResetTutorialStep(int stepNumber) => CompletedTutorialSteps.Remove(stepNumber);

    public bool ResetTutorialStep(TutorialStepId step) => ResetTutorialStep((int)step);

    public bool IsTutorialStepCompleted(int stepNumber) => stepNumber == 0 || CompletedTutorialSteps.Contains(stepNumber);

    public bool IsTutorialStepCompleted(TutorialStepId step) => IsTutorialStepCompleted((int)step);

    /// <summary>True if the player has closed the topic at least once. It may still open again.</summary>
    public bool HasClosedTutorialTopic(TutorialStepId mainStepOfTopic) => TutorialTopicClosings.Contains((int)mainStepOfTopic);

    public bool AreTutorialStepsCompleted(IEnumerable<int> steps) => steps.All(IsTutorialStepCompleted);

    /// <summary>Returns the number of the last completed tutorial step, including skipped steps directly after it.</summary>
    public int GetMaxCompletedTutorialStep()
    {
        var excluded = GetSkippedTutorialSteps();
        int last = CompletedTutorialSteps.Except(excluded).DefaultIfEmpty().Max();
        while (excluded.Contains(last) || excluded.Contains(last + 1))
            last++;
        return last;
    }

    public List<int> GetSkippedTutorialSteps() => TutorialStepsToExclude ??= [];

    public bool ShouldOpenBoardAtGameStart() => !IsTutorialStepCompleted(FirstHomeVisitTutorialStep);
}
