namespace RibbonRoom;

/// <summary>A task that the player has just completed.</summary>
/// <param name="Task">The task, with its type and everything that it grants.</param>
/// <param name="IsOnEventBoard">True on the board of a board week, false on the main board.</param>
public readonly record struct CompletedTask(CustomerTask Task, bool IsOnEventBoard)
{
    /// <inheritdoc cref="CustomerTask.CanGrantFeaturePoints"/>
    public bool CanGrantFeaturePoints => Task.CanGrantFeaturePoints(IsOnEventBoard);
}
