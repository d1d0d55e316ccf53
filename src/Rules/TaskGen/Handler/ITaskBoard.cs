namespace RibbonRoom;

/// <summary>The main board, for which tasks are generated.</summary>
public interface ITaskBoard
{
    bool IsDestroyed { get; }

    PlayerSave PlayerSave { get; }

    BoardData BoardData { get; }

    ITaskCustomers? Customers { get; }
}

/// <summary>The customers above the board, who show the tasks.</summary>
public interface ITaskCustomers
{
    bool IsDestroyed { get; }

    /// <summary>True while the customer of a completed task is still on the screen.</summary>
    bool IsCustomerLeaving { get; }

    /// <summary>Shows customers for all tasks that have none yet.</summary>
    void ShowNewCustomers();

    void RemoveCardsOfTasks(List<CustomerTask> tasks);
}
