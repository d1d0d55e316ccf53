namespace VevazAzovaz.Meta;

/// <summary>Knows which character is on stage, and grants and describes the rewards of her tasks.</summary>
public partial class MetaCharacterHandler
{
    private MetaCharacterData? _mainCharacterData;

    public static MetaCharacterHandler Current => MasterController.Instance.MasterFeatureHandler.MetaCharacterHandler;

    public MetaCharacterData? ActiveCharacterData { get; private set; }

    private static BalanceValues Balance => VeskModelBalanceConfig.GetBalanceConfig();
    private static List<VeskMetaCharacterReward> AllRewards => Balance.BalanceMetaTaskConfig.VeskMetaCharacterRewardList;
    private static MetaData MetaData => MasterController.Instance.MainBoardData.MetaData;

    public void SetActiveCharacterData(MetaCharacterData metaCharacterData, bool visit)
    {
        ActiveCharacterData = metaCharacterData;
        if (!visit)
            _mainCharacterData = metaCharacterData;
    }

    public void SetMainCharacterData() => ActiveCharacterData = _mainCharacterData;

    /// <summary>A makeover that has begun pays to its end what it promised then.</summary>
    public List<VeskMetaCharacterReward> GetMetaCharacterRewardList() =>
        OfActive(Live.Player?.Meta?.BegunRewards ?? []) is { Count: > 0 } begun ? begun : OfActive(AllRewards);

    /// <summary>The caller saves, together with the task itself.</summary>
    public Payment Pay(int taskNo)
    {
        Live.Player!.Meta.BegunRewards = GetMetaCharacterRewardList();
        return RewardOf(taskNo).Pay($"meta_task_{ActiveCharacterData!.Level}_{taskNo}");
    }

    /// <summary>What a task pays and shows; experience is only paid.</summary>
    public List<Prize> GetPrizes(int taskNo)
    {
        bool showsXP = Balance.BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup;
        return RewardOf(taskNo)
            .Read()
            .FindAll(prize => showsXP || (prize.Kind, prize.Id) != (GameRewardType.Collectable, (int)CollectableType.XP));
    }

    /// <summary>The chest that the character's last task pays.</summary>
    public Prize? GetLastChest() =>
        GetPrizes(MetaData.GetRevealTaskNoForLevel(ActiveCharacterData?.Level ?? 0)) is { Count: > 0 } prizes
            ? Prize.Chest(0, prizes) with
            {
                Picture = MetaData.MetaCommonAssetContainer.MetaCharacterRewardChestSprite,
            }
            : null;

    private List<VeskMetaCharacterReward> OfActive(List<VeskMetaCharacterReward> rewards) =>
        rewards.FindAll(record => record.CharacterLevel == ActiveCharacterData?.Level);

    private GameMainReward? RewardOf(int taskNo) =>
        GetMetaCharacterRewardList().Find(record => record.TaskNo == taskNo)?.MetaCharacterReward;
}
