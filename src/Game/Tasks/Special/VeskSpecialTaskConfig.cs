namespace VevazAzovaz.Tasks;

/// <summary>The story chapters on offer: the remote feature "special_task_config".</summary>
public class VeskSpecialTaskConfig
{
    public bool IsDefault;
    public List<VeskSpecialTaskConfigItem>? SpecialTaskConfigs;

    public VeskSpecialTaskConfig GetValue() =>
        IsDefault ? JsonUtils.LoadFromFile<VeskSpecialTaskConfig>("default_special_task_config") ?? new() : this;

    public VeskSpecialTaskConfigItem? GetItem(int id) => SpecialTaskConfigs?.Find(item => item.ID == id);
}

/// <summary>The balance of one chapter: its reward and its spawners.</summary>
public class VeskSpecialTaskConfigItem
{
    public int ID;
    public DailyRewardData? Reward;
    public List<BalanceSpawnerConfigModelItem>? Spawners;
}
