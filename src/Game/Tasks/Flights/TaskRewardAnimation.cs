namespace RibbonRoom;

/// <summary>The running animation of a task's rewards.</summary>
/// <param name="SecondsUntilLastCoinFlies">
/// The seconds until the last coin leaves the task card. After that, the customer can leave.
/// </param>
/// <param name="Completion">Completes when the last flying reward has arrived or was destroyed.</param>
public readonly record struct TaskRewardAnimation(float SecondsUntilLastCoinFlies, Task Completion);
