namespace RibbonRoom;

/// <summary>Maps customers to their figures, and task numbers to customers. Task numbers start at 1.</summary>
public class CustomerFigureData
{
    [ContentReference(ContentReferenceKind.Picture)]
    public Dictionary<int, string> BoardTaskAnimations = [];
    public Dictionary<int, int> BoardTaskAnimationIndexMapping = [];

    public static CustomerFigureData Load() => Assets.ReadJson<CustomerFigureData>("tasks/customers.json");

    /// <summary>Returns the customer who belongs to the task number.</summary>
    public int GetCustomerOfTask(int taskNo) =>
        BoardTaskAnimationIndexMapping.GetValueOrDefault((taskNo - 1) % BoardTaskAnimationIndexMapping.Count + 1);

    /// <summary>Leaves out special and timed tasks, which have customers of their own.</summary>
    public HashSet<int> GetCustomersOfTasks(IEnumerable<CustomerTask> tasks) =>
        [
            .. tasks
                .Where(task => task.BoardTaskType is not (BoardTaskType.Special or BoardTaskType.TimeLimited))
                .Select(task => GetCustomerOfTask(task.TaskNo)),
        ];

    /// <summary>
    /// Returns those of the task numbers whose customer has no open task. If all of these customers have one, returns all numbers.
    /// </summary>
    public List<int> PreferNumbersOfFreeCustomers(List<int> taskNumbers, IEnumerable<CustomerTask> openTasks)
    {
        var busyCustomers = GetCustomersOfTasks(openTasks);
        var numbersOfFreeCustomers = taskNumbers.FindAll(taskNo => !busyCustomers.Contains(GetCustomerOfTask(taskNo)));
        return numbersOfFreeCustomers.Count > 0 ? numbersOfFreeCustomers : taskNumbers;
    }
}
