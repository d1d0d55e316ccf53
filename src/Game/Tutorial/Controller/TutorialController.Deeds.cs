namespace RibbonRoom;

// What the rest of the game asks to be taught, and what the player has done.
public sealed partial class TutorialController
{
    /// <summary>Asks for a step, with what it is about.</summary>
    public void Ask(TutorialIndex index, object? about = null)
    {
        if (GetTutorialStep(index) is not { } step)
            return;
        if (about != null && !step.IsActive)
            step.Take(about);
        Request(index);
    }

    /// <summary>
    /// She has done what the step is about, taught or not. If it is open it ends as learned, and what follows it is asked for. The next of
    /// a sequence may be learned before it opens.
    /// </summary>
    public void Finish(TutorialIndex index)
    {
        if (ActiveTutorialStep == null && SequentialTutorial.IsNext(index))
            SequentialTutorial.MoveNext();
        var step = GetTutorialStep(index);
        // She may be ahead of the words.
        if (step is { IsLearnedAlone: true } && step.Covers.Contains(ActiveIndex))
            CompleteOpenStep();
        if (step is { IsActive: true })
            FinishOpen(step);
        if (step is { IsLearnedAlone: true })
            AddComplete([index, .. step.Covers]);
    }

    private void FinishOpen(TutorialStepBase open)
    {
        CompleteOpenStep();
        open.OnLearned();
        if (SequentialTutorial.IsNext(open.Index))
            SequentialTutorial.MoveNext();
    }
}
