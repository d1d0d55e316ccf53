/*
 * Checks that finished tasks open the next stage and that a character is left only when all its
 * tasks are done. Complete writes to the shared MetaEntity, and MetaData reads it to answer both
 * questions.
 */
namespace Tests.ScreensTests;

public sealed class MetaProgressTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();
    private readonly MetaEntity _record = new(null);
    private readonly MetaData _data = new();

    public MetaProgressTests()
    {
        int[] stages = [1, 1, 2, 3];
        _data.TaskVisuals = [new() { Level = 1, TaskNo = 4 }, new() { Level = 2, TaskNo = 1 }];
        var tasks = stages.Select(
            (stage, i) =>
                new MetaTask
                {
                    Level = 1,
                    TaskNo = i + 1,
                    Precondition = stage,
                }
        );
        _data.SetTaskTable(new() { MetaTasks = [.. tasks] });
    }

    public void Dispose() => _bench.Dispose();

    /// <summary>
    /// Tasks 1 and 2 form stage 1, and tasks 3 and 4 follow one by one. With only task 2 done, task
    /// 1 stays open and task 3 stays closed.
    /// </summary>
    [Theory]
    [InlineData(new int[0], new[] { 1, 2 })]
    [InlineData(new[] { 2 }, new[] { 1 })]
    [InlineData(new[] { 1, 2 }, new[] { 3 })]
    [InlineData(new[] { 1, 2, 3, 4 }, new int[0])]
    public void TasksOpenStageByStage(int[] done, int[] open)
    {
        Complete(done);
        Assert.Equal(open, _data.GetActiveTasks(_record).Select(task => task.TaskNo));
    }

    [Fact]
    public void ATaskDoneTwiceDoesNotCountTowardsTheNextCharacter()
    {
        Complete(1, 3, 2, 2);
        Assert.Equal(3, _record.GetLastCompletedTaskNo());
        Assert.False(_data.TryAdvanceToNextCharacter(_record));

        Complete(4);
        Assert.True(_data.TryAdvanceToNextCharacter(_record));
        // The last task number starts again at 0 for character 2, while the total keeps the four
        // tasks of character 1, with task 2 counted once.
        Assert.Equal((2, 0, 4), (_record.MetaLevel, _record.GetLastCompletedTaskNo(), _record.GetCompletedTaskCount()));
    }

    private void Complete(params int[] tasks)
    {
        foreach (var task in tasks)
            _record.TryAddCompletedTask(_data.FindTask(1, task)!, 0);
    }
}
