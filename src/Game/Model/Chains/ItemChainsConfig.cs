namespace RibbonRoom;

/// <summary>The balance of the chains: which links exist, when they open and retire, and which spawners a player always has.</summary>
public class ItemChainsConfig : RemoteConfig<ItemChainsConfig>
{
    public bool InventoryLogicActive;
    public int ArchiveTaskDurationSeconds;
    public List<SpawnerBackupItem> SpawnerBackupItems = [];

    [RequiredContent("nothing new ever opens")]
    public List<ItemChainConfig> ItemChains = [];

    protected override string ConfigName => ItemChainConfigVariant.GetConfigName("default_new_spawner_config");

    protected override bool IsComplete => ItemChains.Count > 0;
}

/// <summary>The links that one chain has.</summary>
public class ItemChainConfig
{
    public int ChainIndex;

    [RequiredContent("nobody asks for what it makes")]
    public List<ItemLinkConfig> Links = [];
}

/// <summary>When a link opens and retires, and what trading it in pays.</summary>
public class ItemLinkConfig
{
    public int LinkIndex;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public int SpawnerSetId;

    [RequiredContent("it never opens")]
    public int UnlockLevel;
    public int ArchiveLevel;
    public ArchiveRewardItem? ArchiveReward;

    /// <summary>The item paid for a retired link.</summary>
    public class ArchiveRewardItem
    {
        public int SetID;
        public int Level;
    }
}

/// <summary>The spawners that a player is sure to have from one level on.</summary>
public class SpawnerBackupItem : IComparable<SpawnerBackupItem>
{
    public int Level;
    public List<BackupSpawnerModel> SpawnerList = [];

    public int CompareTo(SpawnerBackupItem? other) => other == null ? 1 : Level.CompareTo(other.Level);

    /// <summary>One such spawner.</summary>
    public class BackupSpawnerModel
    {
        public int SetID;
        public int SpawnerLevel;
    }
}
