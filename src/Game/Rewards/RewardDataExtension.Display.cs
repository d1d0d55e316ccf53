/*
 * Prepares what reward widgets show: picture, amount text and the info behind a bubble. Single
 * rewards go through GetRewardImageInfoForSingle, which hands most kinds to Shown; null or an
 * unlisted kind gives a default UIInfo. Lists and bundles are narrowed to the plain kinds, plus
 * the boxes of a main reward, and then put in order by InOrder. The sprite helpers end at
 * MasterController and give null while it has no instance.
 */
using UIInfo = VevazAzovaz.RewardFx.BaseRewardImage.UIInfo;

namespace VevazAzovaz.Rewards;

public static partial class RewardDataExtension
{
    /// <summary>How a reward widget shows one reward. A reward made of others is shown by its first part.</summary>
    /// <param name="sprite">The picture of an event's currency, which has none of its own.</param>
    public static UIInfo GetRewardImageInfoForSingle(this IReward? reward, Sprite? sprite = null) =>
        reward switch
        {
            GameMainReward main => PartsOf(main).FirstOrDefault().GetRewardImageInfoForSingle(),
            GameEmptyReward => new() { Reward = reward },
            GameItemReward item => Shown(item, item.GetItemRewardSprite()),
            GameCollectableReward currency => Shown(currency, currency.GetCollectableRewardSprite()),
            GameBoosterReward booster => Shown(booster, booster.GetBoosterRewardSprite()),
            GameRecurringEventCurrencyReward => Shown(reward, sprite),
            GameRangeBasedChestReward or GameRewardBoxReward => Shown(reward, null),
            _ => default,
        };

    /// <summary>Another reward in a widget that keeps its layout.</summary>
    public static UIInfo GetRewardImageInfoForSingle(this IReward? reward, UIInfo template, Sprite? eventCurrencySprite = null) =>
        reward.GetRewardImageInfoForSingle(eventCurrencySprite) with
        {
            UseForceXAmount = template.UseForceXAmount,
            IsPreventPosUpdate = template.IsPreventPosUpdate,
            TargetAnchorPos = template.TargetAnchorPos,
            CloseText = template.CloseText,
            Amount = template.Amount,
            DisableInfoButton = template.DisableInfoButton,
        };

    /// <summary>
    /// Sorted twice: PlainInfos orders by RewardType, then InOrder by Sorting. OrderBy is stable,
    /// so the type decides only between equal Sortings; a booster with Sorting 1 still precedes an
    /// item with Sorting 2.
    /// </summary>
    public static UIInfo[] GetRewardImageInfos(this IReadOnlyCollection<IReward> rewards) => InOrder(PlainInfos(rewards));

    /// <summary>
    /// Chests, unlimited energy, event currency and nested blocks do not appear, since PartsOf
    /// gathers only items, boosters and collectables. Boxes are put first so that they win a tie.
    /// </summary>
    public static UIInfo[] GetRewardImageInfos(this IRewardBundle reward) => InOrder([.. BoxInfos(reward), .. PlainInfos(PartsOf(reward))]);

    /// <summary>Only a pack of cards has something to tell, and only while a collection runs.</summary>
    public static ICustomRewardInfo? GetCustomRewardInfo(this IReward? reward) =>
        reward is GameItemReward item
        && Live.Features?.GetHandler<ICardCollectionHandler>() is { } cards
        && Live.MainBoard.GetBoardItemData(item.ToItemInfo())?.IsCardCollectionItem() == true
            ? cards.GetCardPackBubbleInfo(item.ToItemInfo())
            : null;

    /// <summary>
    /// Chosen by the static type: a main reward held as IReward gets the card pack overload
    /// instead, and so null.
    /// </summary>
    public static ICustomRewardInfo GetCustomRewardInfo(this GameMainReward reward) =>
        new ItemBubbleInfo { UIInfoList = reward.GetRewardImageInfos(), OpenInfoIcon = true };

    public static ICustomRewardInfo GetCustomRewardInfo(this IReadOnlyCollection<IReward> rewards) =>
        new ItemBubbleInfo { UIInfoList = rewards.GetRewardImageInfos(), OpenInfoIcon = true };

    public static Sprite? GetItemSprite(int setID, int level) => MasterController.Instance?.GetBoardItemSprite(setID, level);

    public static Sprite? GetItemInfoSprite(this ItemInfo item) => GetItemSprite(item.SetID, item.Level);

    public static Sprite? GetItemRewardSprite(this GameItemReward reward) => reward.ToItemInfo().GetItemInfoSprite();

    /// <summary>
    /// A currency's picture is that of the board item whose set has the same number, at level 1.
    /// </summary>
    public static Sprite? GetCollectableSprite(int id) => GetItemSprite(id, 1);

    public static Sprite? GetCollectableRewardSprite(this GameCollectableReward reward) => GetCollectableSprite(reward.Id);

    public static Sprite? GetBoosterSprite(int id) => MasterController.Instance?.GetBoosterSprite(id);

    public static Sprite? GetBoosterRewardSprite(this GameBoosterReward reward) => GetBoosterSprite(reward.Id);

    /// <summary>
    /// Reward must be set, as InOrder reads the Sorting from it. The bubble call binds to the
    /// IReward overload, so only card packs get one here.
    /// </summary>
    private static UIInfo Shown(IReward reward, Sprite? sprite) =>
        new()
        {
            Reward = reward,
            SpriteAsset = sprite,
            AmountString = reward.GetAmountString(),
            CustomRewardInfo = reward.GetCustomRewardInfo(),
        };

    /// <summary>
    /// Also false for null, which keeps empty entries of a list out of the widgets.
    /// </summary>
    private static bool IsPlain(IReward reward) => reward is GameItemReward or GameCollectableReward or GameBoosterReward;

    private static IEnumerable<UIInfo> PlainInfos(IEnumerable<IReward> rewards) =>
        rewards.Where(IsPlain).OrderBy(part => part.RewardType).Select(part => part.GetRewardImageInfoForSingle());

    /// <summary>
    /// Looks up the box's sprite itself, because GetRewardImageInfoForSingle shows a box without a
    /// picture. A bundle that is no GameMainReward, or has no box list, gives none.
    /// </summary>
    private static IEnumerable<UIInfo> BoxInfos(IRewardBundle reward) =>
        (reward as GameMainReward)?.RewardBoxItems?.Select(box =>
            Shown(box, StringUtils.ParseSetIDAndLevelItemInfo(box.SetIDLevel).GetItemInfoSprite())
        )
        ?? [];

    /// <summary>Only the order of the Sortings counts, so that no part is left out for a gap or a number used twice.</summary>
    private static UIInfo[] InOrder(IEnumerable<UIInfo> infos) => [.. infos.OrderBy(info => info.Reward!, new RewardDataSorter())];
}
