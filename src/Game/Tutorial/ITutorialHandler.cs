namespace RibbonRoom;

/// <summary>A feature that teaches itself in a sequence of steps, which <see cref="Lessons.StartFeatureTutorial"/> begins.</summary>
public interface ITutorialHandler : IFeatureHandler
{
    /// <summary>The main step. It stands for the whole sequence: it shows nothing, and is recorded when all has been said.</summary>
    TutorialStepId MainTutorialStep { get; }

    /// <summary>The main step of what it teaches about; a second sequence on the same thing names that of the first.</summary>
    TutorialStepId TutorialTopic => MainTutorialStep;

    bool IsTutorialCompleted => CurrentGame.Player!.IsTutorialStepCompleted(MainTutorialStep);

    /// <summary>The table in which the feature words the steps' texts: "Table/TutorialStep1001".</summary>
    string TutorialTextTable => Localizer.GetBoardEventTable(ID);

    /// <summary>The steps, in order. Each opens once the screen shows what it is about.</summary>
    List<int> GetTutorialStepNumbers();

    void OnTutorialFinished();
}

/// <summary>A feature whose own lesson begins at home, as soon as those of the first levels are over.</summary>
public interface IHomeTutorialHandler : IFeatureHandler
{
    TutorialStepId HomeTutorialStep { get; }

    /// <summary>There is something to teach now.</summary>
    bool IsActive { get; }
}

/// <summary>A popup that is part of its feature's sequence.</summary>
public interface ITutorialPopup
{
    /// <summary>What that step of the feature points at or speaks of; null while there is nothing of the kind.</summary>
    Node? GetTutorialTarget(ITutorialHandler feature, TutorialStepId step);
}
