namespace VevazAzovaz.Tasks;

/// <summary>The story chapters on offer: the remote feature "special_task_config".</summary>
public class VeskSpecialTaskConfig : RemoteRecord<VeskSpecialTaskConfig>
{
    public List<VeskSpecialTaskConfigItem>? SpecialTaskConfigs;

    protected override string Resource => "default_special_task_config";

    public VeskSpecialTaskConfigItem? GetItem(int id) => SpecialTaskConfigs?.Find(item => item.ID == id);
}

/// <summary>The balance of one chapter: its reward and its spawners.</summary>
public class VeskSpecialTaskConfigItem
{
    public int ID;
    public DailyRewardData? Reward;
    public List<BalanceSpawnerConfigModelItem>? Spawners;
}
