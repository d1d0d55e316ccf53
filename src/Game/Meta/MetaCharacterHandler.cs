namespace VevazAzovaz.Meta;

/// <summary>Knows which character is on stage, and grants and describes the rewards of her tasks.</summary>
public partial class MetaCharacterHandler : IItemRewardConvertHandler
{
    private MetaCharacterData? _mainCharacterData;

    public static MetaCharacterHandler Current => MasterController.Instance.MasterFeatureHandler.MetaCharacterHandler;

    public MetaCharacterData? ActiveCharacterData { get; private set; }

    private static BalanceValues Balance => VeskModelBalanceConfig.GetBalanceConfig();
    private static List<VeskMetaCharacterReward> AllRewards => Balance.BalanceMetaTaskConfig.VeskMetaCharacterRewardList;
    private static MetaData MetaData => MasterController.Instance.MainBoardData.MetaData;

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        foreach (var item in AllRewards.Select(record => record.MetaCharacterReward).OfType<GameMainReward>().SelectMany(ItemsOf))
        {
            var kind = StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel);
            if (
                ItemRewardConvertHandler.TryGetBackupItem(e.ItemRewardConvertType, e.ConvertConfigs, kind.SetID, kind.Level, out var backup)
            )
                item.SetIDLevel = backup.ToString();
        }
    }

    public void SetActiveCharacterData(MetaCharacterData metaCharacterData, bool visit)
    {
        ActiveCharacterData = metaCharacterData;
        if (!visit)
            _mainCharacterData = metaCharacterData;
    }

    public void SetMainCharacterData() => ActiveCharacterData = _mainCharacterData;

    public List<VeskMetaCharacterReward> GetMetaCharacterRewardList() =>
        AllRewards.FindAll(record => record.CharacterLevel == ActiveCharacterData?.Level);

    /// <summary>The caller saves, together with the task itself.</summary>
    public Payment Pay(int taskNo) => RewardOf(taskNo).Pay($"meta_task_{ActiveCharacterData!.Level}_{taskNo}");

    public BaseRewardImage.UIInfo[]? GetMetaCharacterMetaTaskUIInfo(int level, int taskNo) =>
        level == ActiveCharacterData?.Level && RewardOf(taskNo) is { } reward ? GetFilteredRewardForUI(reward).GetRewardImageInfos() : null;

    /// <summary>The chest that the character's last task pays.</summary>
    public BaseRewardImage.UIInfo GetMetaCharacterMainRewardUIInfo() =>
        RewardOf(MetaData.GetRevealTaskNoForLevel(ActiveCharacterData?.Level ?? 0)) is { } reward
            ? ChestInfo(
                MetaData.MetaCommonAssetContainer.MetaCharacterRewardChestSprite,
                // Above the chest is the popup's close button.
                (ItemBubbleInfo)GetFilteredRewardForUI(reward).GetCustomRewardInfo() with
                {
                    Below = true,
                }
            )
            : default;

    /// <summary>A chest whose bubble lists what is in it.</summary>
    public static BaseRewardImage.UIInfo ChestInfo(Sprite chest, ICustomRewardInfo contents) =>
        new()
        {
            Reward = new GameEmptyReward(),
            SpriteAsset = chest,
            CloseText = true,
            CustomRewardInfo = contents,
        };

    /// <summary>Experience is granted but not shown. The rest closes ranks on copies, since the balance's own records are shared.</summary>
    public static GameMainReward GetFilteredRewardForUI(GameMainReward reward)
    {
        if (reward.Collectables is not { Count: > 0 } || Balance.BalanceLevelRewardConfig.XPShowConfig.ShowMetaTaskPopup)
            return reward;
        var shown = JsonConvert.DeserializeObject<GameMainReward>(JsonConvert.SerializeObject(reward))!;
        shown.Collectables!.RemoveAll(currency => currency.Id == (int)CollectableType.XP);
        List<ISortedReward> parts = [.. shown.Items ?? [], .. shown.Collectables, .. shown.Boosters ?? []];
        foreach (var (place, part) in parts.OrderBy(part => part.Sorting).ToList().Index())
            part.Sorting = place + 1;
        return shown;
    }

    private static IEnumerable<GameItemReward> ItemsOf(GameMainReward reward) =>
        [
            .. reward.Items ?? [],
            .. reward.SupRewards?.SelectMany(part => part.Items ?? []) ?? [],
            .. reward.RangeBasedChests?.SelectMany(chest => chest.Items ?? []) ?? [],
        ];

    private GameMainReward? RewardOf(int taskNo) =>
        GetMetaCharacterRewardList().Find(record => record.TaskNo == taskNo)?.MetaCharacterReward;
}
