/*
 * Checks which of three goals, counted from 1, a machine continues with. Without a saved number
 * (0) the flag chooses goal 1 or the loop start 2, the last goal 3 is kept, and 4 falls back to
 * the loop start.
 */
namespace RulesTests;

public sealed class MachineGoalTests
{
    private static readonly MachineConfig Config = new() { TaskLoopStartIndex = 2, ProgressiveItemGoals = [new(), new(), new()] };

    [Theory]
    [InlineData(0, true, 1)]
    [InlineData(0, false, 2)]
    [InlineData(3, true, 3)]
    [InlineData(3, false, 3)]
    [InlineData(4, false, 2)] // The machine had more goals when the number was saved.
    public void AMachineContinuesWithItsSavedGoalIfThatStillExists(int savedNumber, bool startsWithFirstGoal, int expectedNumber) =>
        Assert.Equal(expectedNumber, Config.GetValidGoalNumber(savedNumber, startsWithFirstGoal));
}
