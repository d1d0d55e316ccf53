namespace RibbonRoom;

/// <summary>Adds and removes open tasks, together with the customers who show them.</summary>
internal sealed class OpenTaskList(SavedTasksEntity savedTasks)
{
    /// <summary>Null while the task strip is prepared. It then shows all open tasks.</summary>
    public ITaskCustomers? Customers { get; set; }

    /// <summary>True if tasks were generated while no season was active. Their season points must be calculated again.</summary>
    public bool AreSeasonPointsProvisional { get; set; }

    public void Add(CustomerTask task)
    {
        savedTasks.ActiveTasks.Add(task);
        AreSeasonPointsProvisional |= task.UsesGeneratedTaskSlot && CurrentGame.Season == null;
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        EventRaiser.RequestPlayerDataSave();
        // If the change is undone, the task never existed, so it must have no customer.
        SaveChanges.RunWhenComplete(ShowNewCustomers);
    }

    /// <summary>Also removes the cards of these tasks, because a reset can happen while the player is on the board.</summary>
    /// <returns>The number of removed tasks.</returns>
    public int Remove(Predicate<CustomerTask> match)
    {
        var removed = savedTasks.ActiveTasks.FindAll(match);
        savedTasks.ActiveTasks.RemoveAll(removed.Contains);
        if (Customers is { IsDestroyed: false })
            Customers.RemoveCardsOfTasks(removed);
        return removed.Count;
    }

    private void ShowNewCustomers()
    {
        if (Customers is { IsDestroyed: false })
            Customers.ShowNewCustomers();
    }
}
