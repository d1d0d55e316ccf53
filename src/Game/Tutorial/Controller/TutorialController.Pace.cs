namespace VevazAzovaz.Tutorial;

// One topic, then a customer or two, then the next. What a lesson is about can be used meanwhile.
public sealed partial class TutorialController
{
    private const long FirstDayMs = 16 * 60 * 60 * 1000L,
        PauseMs = 5 * 60 * 1000L;

    private (int Step, int Customers) _left;

    private int CustomersServed => BoardEntity.BoardTask.TotalCompletedTaskCount;

    /// <summary>Whether that step, which may not be scripted at all, would have to wait for its turn.</summary>
    public bool MustWait(int step) => GetTutorialStep(step) is { } lesson && !MayBegin(lesson.Topic);

    /// <summary>
    /// Whether the player has had time to use what she was last told about. On the first day, when everything is new, a customer is
    /// enough. Whoever was cut off in the middle of a topic goes on with it at once.
    /// </summary>
    public bool MayBegin(int topic)
    {
        if (topic == 0 || BoardEntity.LastLesson is not { } last || last.Topic == topic)
            return true;
        var now = DateUtils.CurrentMillisecond();
        return CustomersServed != last.CustomersServed
            && (now - VeskClient.GetInstallDateOfBoardEntity() < FirstDayMs || Math.Abs(now - last.EndedAt) >= PauseMs);
    }

    /// <summary>The player has turned away from that step. It comes again after a customer, or at the next start.</summary>
    public void Leave(int step) => _left = (step, CustomersServed);

    public bool IsLeft(int step) => _left == (step, CustomersServed);

    /// <summary>Speaks of that topic now: the pause begins when the last word of it has been said.</summary>
    public void NoteTopic(int topic)
    {
        if (topic != 0)
            BoardEntity.LastLesson = new()
            {
                Topic = topic,
                EndedAt = DateUtils.CurrentMillisecond(),
                CustomersServed = CustomersServed,
            };
    }

    private int TopicOf(TutorialStepBase step) =>
        SequentialTutorial.IsNext(step.Config.TutorialIndex) ? SequentialTutorial.Topic : step.Topic;
}
