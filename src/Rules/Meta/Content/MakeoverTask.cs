namespace RibbonRoom;

/// <summary>The table of makeover tasks in the balance config.</summary>
public class MakeoverTaskTable
{
    public List<MakeoverTask> MetaTasks = [];
}

/// <summary>A makeover task, with its position in the order and its price.</summary>
public class MakeoverTask
{
    [RequiredContent("the makeover task belongs to no character")]
    public int Level;

    [RequiredContent("the makeover task changes nothing")]
    public int TaskNo;
    public string Posture = "";
    public string TaskName = "";
    public string Camera = "";

    /// <summary>The number of the task's stage. A stage opens when all tasks with lower numbers are completed.</summary>
    public int Precondition;

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("the makeover task has no price")]
    public int CoinAmount;

    [JsonIgnore]
    public MakeoverTaskVisuals? Visuals { get; set; }

    public bool HasOptions() => Visuals?.HasOptions == true;

    public string GetTitleTextKey() => "key_taskitem_" + TaskName.Replace(" ", "").Replace("-", "").ToLowerInvariant();

    public string GetReasonForAnalytics() => "meta_task_" + GetTaskIdForAnalytics();

    public string GetTaskIdForAnalytics() => $"{Level}_{TaskNo}";
}
