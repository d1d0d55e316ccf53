// Events about customers' tasks and their rewards.
namespace RibbonRoom.CustomerTaskEvents;

/// <summary>
/// The player has completed a task of any type, on any board, and the save is already changed. This event is for views. Features that count
/// tasks or grant something for them implement <see cref="IPlayerActionHandler"/>.
/// </summary>
public record struct CustomerTaskCompleted(CustomerTask Task) : IBusEvent;

public record struct SeasonPassPointsArrived(bool IsFirstPointsIcon, bool IsLastPointsIcon) : IBusEvent;

/// <summary>The customer of the completed task has left, and the next tasks are shown.</summary>
public record struct NextTasksShown(CustomerTask CompletedTask) : IBusEvent;

public record struct PlayerOrEventLevelUpFinished(UserEntity UserEntity, bool IsOnEventBoard) : IBusEvent;

public record struct TaskCardsInitialized : IBusEvent;
