namespace VevazAzovaz.Model;

/// <summary>The balance of the chains: which links exist, when they open and retire, and which spawners a player always has.</summary>
public class VeskNewSpawnerConfig : RemoteRecord<VeskNewSpawnerConfig>
{
    public bool InventoryLogicActive;
    public int ArchiveTaskDurationSeconds;
    public List<VeskSpawnerBackupItem> SpawnerBackupItems = [];
    public List<VeskItemChain> ItemChains = [];

    protected override string Resource => NewSpawnerVariant.Of("default_new_spawner_config");
}

/// <summary>The links that one chain has.</summary>
public class VeskItemChain
{
    public int ChainIndex;
    public List<VeskItemLink> Links = [];
}

/// <summary>When a link opens and retires, and what trading it in pays.</summary>
public class VeskItemLink
{
    public int LinkIndex;
    public int SpawnerSetId;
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
public class VeskSpawnerBackupItem : IComparable<VeskSpawnerBackupItem>
{
    public int Level;
    public List<VeskBackupSpawnerModel> SpawnerList = [];

    public int CompareTo(VeskSpawnerBackupItem? other) => other == null ? 1 : Level.CompareTo(other.Level);

    /// <summary>One such spawner.</summary>
    public class VeskBackupSpawnerModel
    {
        public int SetID;
        public int SpawnerLevel;
    }
}
