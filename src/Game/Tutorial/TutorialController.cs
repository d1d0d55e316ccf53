namespace VevazAzovaz.Tutorial;

/// <summary>Knows the open tutorial step. The game has no scripted steps, so none ever opens.</summary>
public partial class TutorialController
{
    private static TutorialController? _instance;

    public static TutorialController Instance => _instance ??= new TutorialController();

    public TutorialStepConfig? ActiveTutorial { get; set; }
    public TutorialStepConfig? LastActiveTutorial { get; private set; }
    public TutorialStepConfig? GetActiveTutorial => ActiveTutorial;
    public TutorialIndex ActiveIndex => ActiveTutorial?.TutorialIndex ?? TutorialIndex.Tutorial_;

    /// <summary>The main step of the running feature sequence.</summary>
    public TutorialIndex SequentialMainIndex => TutorialIndex.Tutorial_;

    public bool IsDailyChallengeTutorial() => (int)ActiveIndex is (>= 2001 and <= 2003) or 2100 or 2101;

    public bool IsActiveTutorialExists() => ActiveTutorial != null;

    public void ClearLastActiveTutorialStep() => LastActiveTutorial = null;

    /// <summary>Whether the step is scripted at all; nobody should hold the player's input for one that is not.</summary>
    public bool HasStep(TutorialIndex index) => false;

    /// <summary>Whether the step finds on the board what it would point at.</summary>
    public bool HasTarget(TutorialIndex index) => false;

    /// <summary>Whether the open step keeps this board item above its dim.</summary>
    public bool IsRaised(Node item, ItemInfo kind) => false;

    /// <summary>Moves the reward that the next step needs to the front of the rewards area; no step needs one.</summary>
    public void PrepareTutorialActiveRewardIfAvailable() { }
}
