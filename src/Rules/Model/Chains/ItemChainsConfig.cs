namespace RibbonRoom;

/// <summary>The config of the item chains, and of the spawners that a player always has.</summary>
public class ItemChainsConfig : RemoteConfig<ItemChainsConfig>
{
    public bool InventoryLogicActive;
    public int ArchiveTaskDurationSeconds;
    public List<GuaranteedSpawnersConfig> SpawnerBackupItems = [];

    [RequiredContent("players never unlock new items")]
    public List<ItemChainConfig> ItemChains = [];

    protected override string ConfigName => ItemChainConfigSelector.GetConfigNameForPlayer("default_new_spawner_config");

    protected override bool HasAllRequiredValues => ItemChains.Count > 0;
}

/// <summary>The versions of one chain.</summary>
public class ItemChainConfig
{
    public int ChainIndex;

    [RequiredContent("no task asks for items of this chain")]
    public List<ItemChainVersionConfig> Links = [];
}

/// <summary>The player levels at which a version is unlocked and archived, and the reward for exchanging its items.</summary>
public class ItemChainVersionConfig
{
    public int LinkIndex;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public int SpawnerSetId;

    [RequiredContent("players never unlock this version of the chain")]
    public int UnlockLevel;
    public int ArchiveLevel;
    public RewardForArchivedItems? ArchiveReward;

    public class RewardForArchivedItems
    {
        public int SetID;
        public int Level;
    }
}

/// <summary>The spawners that every player must have from a certain player level on.</summary>
public class GuaranteedSpawnersConfig : IComparable<GuaranteedSpawnersConfig>
{
    public int Level;
    public List<GuaranteedSpawnerConfig> SpawnerList = [];

    public int CompareTo(GuaranteedSpawnersConfig? other) => other == null ? 1 : Level.CompareTo(other.Level);

    public class GuaranteedSpawnerConfig
    {
        public int SetID;
        public int SpawnerLevel;
    }
}
