namespace RibbonRoom;

/// <summary>What the order of tutorial steps depends on.</summary>
public interface ITutorialStep
{
    TutorialStepId Id { get; }

    /// <summary>The topic of the step, or None if the step needs no pause before it.</summary>
    TutorialStepId MainStepOfTutorialTopic { get; }

    bool IsUnlockedAndNotCompleted();

    /// <summary>True if the player has already done the action of a board step without the tutorial.</summary>
    bool IsBoardActionAlreadyDone();

    /// <summary>True if the player has done the step's action although the step was not open, e.g. just before the game closed.</summary>
    bool WasActionDoneBeforeOpening();

    /// <summary>True if the step's condition is met and its target is on the screen.</summary>
    bool IsConditionMetAndTargetOnScreen();

    void MarkCompleted();
}
