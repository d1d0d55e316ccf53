namespace RibbonRoom;

/// <summary>A feature with its own tutorial: a sequence of steps that <see cref="Tutorials.StartFeatureTutorial"/> starts.</summary>
public interface IFeatureWithTutorial : IFeatureHandler
{
    /// <summary>
    /// The main step, whose id identifies the tutorial. It shows nothing, and is saved as completed when the sequence ends.
    /// </summary>
    TutorialStepId TutorialId { get; }

    /// <summary>
    /// The main step that identifies the tutorial's topic. Tutorials with the same topic can follow each other without a pause.
    /// </summary>
    TutorialStepId MainStepOfTutorialTopic => TutorialId;

    bool IsTutorialCompleted => CurrentGame.Player!.IsTutorialStepCompleted(TutorialId);

    /// <summary>The text table with the feature's own texts, such as "Table/TutorialStep1001".</summary>
    string TutorialTextTableName => Localizer.GetBoardWeekTextTableName(ID);

    /// <summary>Returns the steps in order.</summary>
    List<int> GetTutorialStepNumbers();

    void OnTutorialFinished();
}

/// <summary>A popup that is part of its feature's tutorial.</summary>
public interface IPopupWithTutorial
{
    /// <summary>Returns the node that the given step points at or explains, or null if the popup has none.</summary>
    Node? FindNodeForTutorialStep(IFeatureWithTutorial feature, TutorialStepId step);
}
