namespace VevazAzovaz.Tutorial;

/// <summary>A feature handler that teaches itself in a sequence of tutorial steps.</summary>
public interface ITutorialHandler
{
    bool IsTutorialCompleted { get; }
    TutorialIndex TutorialIndex { get; }
    List<int> GetSequentialTutorialIndexes();
    void OnTutorialFinished();
}
