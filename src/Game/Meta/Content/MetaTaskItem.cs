namespace RibbonRoom;

/// <summary>The balance's table of makeover tasks.</summary>
public class MetaTaskData
{
    public List<MetaTaskItem> MetaTasks = [];
}

/// <summary>One makeover task: its place in the order and its price.</summary>
public class MetaTaskItem
{
    [RequiredContent("the friend lacks this step")]
    public int Level;

    [RequiredContent("the step changes nothing")]
    public int TaskNo;
    public string Posture = "";
    public string TaskName = "";
    public string Camera = "";
    public int Precondition;

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("it has no price")]
    public int CoinAmount;

    [JsonIgnore]
    public MetaTaskItemData? MetaTaskItemData { get; set; }

    public bool HasOptions() => MetaTaskItemData?.IsOptionalTask == true;

    public string GetTitleKey() => "key_taskitem_" + TaskName.Replace(" ", "").Replace("-", "").ToLowerInvariant();

    /// <summary>What analytics call this task's coins and rewards.</summary>
    public string GetTrigger() => "meta_task_" + GetStringValue();

    public string GetStringValue() => $"{Level}_{TaskNo}";

    public CameraController.MetaCameraType GetCameraType(GameConfig gameConfig)
    {
        var name = Camera is "Makeup" or "Face" ? Camera : "Clothes";
        return gameConfig.CameraTypes.Find(type => type.Name == name);
    }
}
