namespace VevazAzovaz.Tutorial;

/// <summary>A feature's tutorial under way: a main step that stands for the whole, and the sub-steps still to come.</summary>
public sealed class SequentialTutorial(TutorialController controller)
{
    public delegate void SequentialTutorialComplete();

    public event SequentialTutorialComplete? Complete;

    public TutorialIndex MainTutorialStep { get; private set; }
    public Queue<TutorialIndex> IndexQueue { get; } = [];
    public bool IsActive => MainTutorialStep != TutorialIndex.Tutorial_;

    public void Start(TutorialIndex mainTutorialStep, List<int> indexes)
    {
        MainTutorialStep = mainTutorialStep;
        indexes.ForEach(index => IndexQueue.Enqueue((TutorialIndex)index));
    }

    public void MoveNext()
    {
        IndexQueue.TryDequeue(out _);
        if (IndexQueue.Count == 0)
            Finish();
    }

    public void Finish()
    {
        var main = new TutorialStepConfig { Index = (int)MainTutorialStep };
        controller.BoardEntity.AddToCompletedTutorials(main.Index);
        EventBus<FirebaseEvent.TutorialStatusChange>.Raise(new(false, main.GetFirebaseTrigger(), controller.BoardEntity));
        Clear();
        (var complete, Complete) = (Complete, null);
        complete?.Invoke();
    }

    /// <summary>The callbacks stay.</summary>
    public void Clear()
    {
        MainTutorialStep = TutorialIndex.Tutorial_;
        IndexQueue.Clear();
    }
}
