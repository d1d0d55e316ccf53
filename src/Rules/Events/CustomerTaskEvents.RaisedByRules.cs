namespace RibbonRoom.CustomerTaskEvents;

public record struct PlayerOrEventLevelUpStarted : IBusEvent;

/// <summary>The rewards of tasks have changed, so their cards must be updated.</summary>
public record struct TaskRewardsChanged : IBusEvent;

public record struct UpdateTasksAfterItemChainChange : IBusEvent;
