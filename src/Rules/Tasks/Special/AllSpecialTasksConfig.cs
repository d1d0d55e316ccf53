namespace RibbonRoom;

/// <summary>The config of all special tasks. In the remote config, it is the feature "special_task_config".</summary>
public class AllSpecialTasksConfig : RemoteConfig<AllSpecialTasksConfig>
{
    public List<SingleSpecialTaskConfig>? SpecialTaskConfigs;

    protected override string ConfigName => "default_special_task_config";

    public SingleSpecialTaskConfig? FindConfigOfSpecialTask(int id) => SpecialTaskConfigs?.Find(item => item.ID == id);
}

/// <summary>The balance values of one special task: its reward and its spawners.</summary>
public class SingleSpecialTaskConfig
{
    public int ID;
    public DailyRewardData? Reward;
    public List<SpawnerConfig>? Spawners;
}
