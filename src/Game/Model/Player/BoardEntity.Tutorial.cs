/*
 * Records which tutorial steps are done, and which of those do not count as progress. Two lists of
 * step numbers hold this: completed steps, and excluded ones, which ExcludeTutorial puts in both.
 * The TutorialIndex overloads cast to the number and pass it on.
 */
namespace RibbonRoom;

public partial class BoardEntity
{
    private const int FirstVisitHomeStep = 14;

    public void AddToCompletedTutorials(int stepNo)
    {
        // A repeated step ends here, so the list holds no duplicates from this method and no
        // needless save is raised.
        if (CompletedTutorialSteps.Contains(stepNo))
            return;
        CompletedTutorialSteps.Add(stepNo);
        EventBusRaiser.SaveBoard();
    }

    public void AddToCompletedTutorials(TutorialIndex step) => AddToCompletedTutorials((int)step);

    /// <summary>The step counts as done, but not as how far the player has come.</summary>
    public void ExcludeTutorial(TutorialIndex step)
    {
        // This has to come before the step is completed, or the check would find it done and not
        // exclude it. GetExcludedTutorialSteps also creates the list that the next line adds to.
        if (!IsTutorialStepCompleted(step) && !GetExcludedTutorialSteps().Contains((int)step))
            TutorialStepsToExclude.Add((int)step);
        AddToCompletedTutorials(step);
    }

    /// <summary>
    /// Returns false if the step was not completed. It raises no save and leaves the exclusion in
    /// place.
    /// </summary>
    public bool RemoveFromCompletedTutorials(int stepNo) => CompletedTutorialSteps.Remove(stepNo);

    public bool RemoveFromCompletedTutorials(TutorialIndex step) => RemoveFromCompletedTutorials((int)step);

    public bool IsTutorialStepCompleted(int stepNo) => stepNo == 0 || CompletedTutorialSteps.Contains(stepNo);

    public bool IsTutorialStepCompleted(TutorialIndex step) => IsTutorialStepCompleted((int)step);

    public bool IsTutorialStepsCompleted(IEnumerable<int> steps) => steps.All(IsTutorialStepCompleted);

    /// <summary>How far the player has come.</summary>
    public int GetMaxCompletedTutorialStep()
    {
        var excluded = GetExcludedTutorialSteps();
        // With no step left after the exclusions, DefaultIfEmpty supplies 0, where Max alone would
        // throw.
        int last = CompletedTutorialSteps.Except(excluded).DefaultIfEmpty().Max();
        while (excluded.Contains(last) || excluded.Contains(last + 1))
            last++;
        return last;
    }

    public List<int> GetExcludedTutorialSteps() => TutorialStepsToExclude ??= [];

    public bool StartWithGameplay() => !IsTutorialStepCompleted(FirstVisitHomeStep);
}
