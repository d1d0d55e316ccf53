namespace RibbonRoom;

/// <summary>A task that the player has just completed.</summary>
/// <param name="Task">The task, with its type and everything that it grants.</param>
/// <param name="IsOnEventBoard">True on the board of a board week, false on the main board.</param>
public readonly record struct CompletedTask(CustomerTask Task, bool IsOnEventBoard)
{
    /// <summary>
    /// True if the task can grant points for the season and for events, and fills the safe. Special tasks and the tasks of event boards have
    /// only their own rewards.
    /// </summary>
    public bool GrantsFeaturePoints => !IsOnEventBoard && Task.BoardTaskType != BoardTaskType.Special;
}
