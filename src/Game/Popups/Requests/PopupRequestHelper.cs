/*
 * Decides from the kind of a popup on which screens it may open and how it ranks against others.
 * Two switches serve as the tables: one picks a shared screen set, the other a layer, from which
 * both the default priority and the answer of ComesByItself follow. PopupRequestSorter calls
 * Compare once two requests have the same opening type. The screen sets are built once and no
 * method changes them, so the methods can be called in any order.
 */
namespace VevazAzovaz.Popups;

/// <summary>The default priority and screens of each kind of popup.</summary>
public static partial class PopupRequestHelper
{
    /// <summary>
    /// The sets are shared, as GetDefaultAvailable hands out the same instance on each call. Behind
    /// the read-only type stands a HashSet, so casting one and changing it would alter the screens
    /// of every kind that uses it.
    /// </summary>
    public static readonly IReadOnlySet<ScreenType> Default = Set(ScreenType.Meta, ScreenType.Gameplay);
    public static readonly IReadOnlySet<ScreenType> OnlyMeta = Set(ScreenType.Meta);
    public static readonly IReadOnlySet<ScreenType> OnlyDefaultGameplay = Set(ScreenType.Gameplay);
    public static readonly IReadOnlySet<ScreenType> OnlyBoardEventGameplay = Set(ScreenType.BoardEventGameplay);
    public static readonly IReadOnlySet<ScreenType> BoardEventGameplayAndMeta = Set(ScreenType.BoardEventGameplay, ScreenType.Meta);
    public static readonly IReadOnlySet<ScreenType> AllGameplay = Set(ScreenType.Gameplay, ScreenType.BoardEventGameplay);

    /// <summary>
    /// The order matters only inside a layer. StarterPack and SpecialAddressableOffer share
    /// IAPOffer, so the 1 puts the special offer behind the starter pack, which has 0. Kinds of
    /// recurring events all get 0 here, without the ranking by kind and event that
    /// GetRecurringEventPriorityData adds. The int becomes a PriorityOrder through its implicit
    /// conversion.
    /// </summary>
    public static PriorityData GetDefaultPriorityData(PopupType type) =>
        new(GetDefaultLayer(type), type == PopupType.SpecialAddressableOffer ? 1 : 0);

    /// <summary>
    /// A kind that is not listed gets Default, which allows Meta and Gameplay but not
    /// BoardEventGameplay. RecurringEventMain, for example, takes that path, while
    /// RecurringEventStart is listed and stays on Meta. A new kind that must open during a board
    /// event, or on one screen alone, therefore needs an entry here, and nothing warns if it is
    /// forgotten.
    /// </summary>
    public static IReadOnlySet<ScreenType> GetDefaultAvailable(PopupType popupType) =>
        popupType switch
        {
            PopupType.BoardEvent or PopupType.BoardEventInfo or PopupType.BoardEventOffer => BoardEventGameplayAndMeta,
            PopupType.BoardEventTutorial
            or PopupType.Calendar
            or PopupType.CardCollectionAlmostFinished
            or PopupType.CardCollectionCardPackReward
            or PopupType.CardCollectionInfo
            or PopupType.CardCollectionJokerCard
            or PopupType.CardCollectionMain
            or PopupType.CardCollectionProbability
            or PopupType.CardCollectionStarStore
            or PopupType.CardCollectionStart
            or PopupType.CardCollectionTeaser
            or PopupType.ChangeName
            or PopupType.DeleteAccount
            or PopupType.DiscoveryBox
            or PopupType.EndlessTreasure
            or PopupType.OrlansSafe
            or PopupType.OrlansSafeInfo
            or PopupType.Notice
            or PopupType.PreEnergy
            or PopupType.RecurringEventTeaser
            or PopupType.RecurringEventEligibleOnlyTeaser
            or PopupType.RecurringEventStart
            or PopupType.RecurringEventFinished
            or PopupType.RecurringEventUniqueReward
            or PopupType.RecurringEventGenericClaimRewards
            or PopupType.RecurringEventCurrencyConversion
            or PopupType.SeasonPassBonusBankFinish
            or PopupType.SeasonPassClaimRewards
            or PopupType.SeasonPassFinish
            or PopupType.SeasonPassGoldPass
            or PopupType.SeasonPassLastChance
            or PopupType.SeasonPassStart
            or PopupType.SeasonPass
            or PopupType.SegmentedDailyBundle
            or PopupType.StarterPack
            or PopupType.QuitPopup
            or PopupType.SpecialAddressableOffer
            or PopupType.NewUI => OnlyMeta,
            PopupType.BoardEventProgress => OnlyBoardEventGameplay,
            PopupType.BoosterBuy
            or PopupType.BoosterNotUsable
            or PopupType.ArchiveTask
            or PopupType.SpecialTask
            or PopupType.EnergyMultiplier => OnlyDefaultGameplay,
            PopupType.BubblePop
            or PopupType.Energy
            or PopupType.Inventory
            or PopupType.InventoryInfo
            or PopupType.OutOfEnergyPack
            or PopupType.PickBoxSelection
            or PopupType.RateUs => AllGameplay,
            _ => Default,
        };

    /// <summary>
    /// A negative result means that x opens first. Layers compare by their position in the
    /// PriorityLayer enum, so reordering its members reorders the popups. The order decides only
    /// between equal layers: Calendar with order 1000 still comes before SeasonPass with order -1.
    /// </summary>
    public static int Compare(PriorityData x, PriorityData y) =>
        x.PriorityLayer != y.PriorityLayer ? x.PriorityLayer.CompareTo(y.PriorityLayer) : x.PriorityOrder.CompareTo(y.PriorityOrder);

    /// <summary>Of the forced ones, those without a feature return the player to where she was.</summary>
    public static bool ComesByItself(PopupType type, PopupOpeningType opening) =>
        opening == PopupOpeningType.AutoPopup
        || (opening == PopupOpeningType.ForceTrigger && GetDefaultLayer(type) != PriorityLayer.Default);

    /// <summary>
    /// Has two users, so moving a kind to another layer can change more than its rank. A forced
    /// popup counts as coming by itself unless its layer is Default: Calendar has its own layer and
    /// gives true under ForceTrigger, while Energy falls through to Default and gives false. Since
    /// Default is the first enum member, an unlisted kind also sorts ahead of all feature layers of
    /// the same opening type.
    /// </summary>
    private static PriorityLayer GetDefaultLayer(PopupType type) =>
        type switch
        {
            PopupType.BoardEvent
            or PopupType.BoardEventTutorial
            or PopupType.BoardEventInfo
            or PopupType.BoardEventOffer
            or PopupType.BoardEventProgress => PriorityLayer.BoardEvent,
            PopupType.Calendar => PriorityLayer.Calendar,
            PopupType.CardCollectionAlmostFinished
            or PopupType.CardCollectionCardPackReward
            or PopupType.CardCollectionJokerCard
            or PopupType.CardCollectionMain
            or PopupType.CardCollectionStarStore
            or PopupType.CardCollectionStart
            or PopupType.CardCollectionTeaser => PriorityLayer.CardCollection,
            PopupType.DailyChallenge
            or PopupType.DailyChallengeInfo
            or PopupType.DailyChallengePickChestConceptReward
            or PopupType.DailyChallengeWeekInfo => PriorityLayer.DailyChallenge,
            PopupType.DiscoveryBox => PriorityLayer.DiscoveryBox,
            PopupType.EndlessTreasure => PriorityLayer.EndlessTreasure,
            PopupType.OrlansSafe => PriorityLayer.OrlansSafe,
            PopupType.RecurringEvent
            or PopupType.RecurringEventTeaser
            or PopupType.RecurringEventEligibleOnlyTeaser
            or PopupType.RecurringEventStart
            or PopupType.RecurringEventMain
            or PopupType.RecurringEventCurrencyBoardAnimationPopup
            or PopupType.RecurringEventFinished
            or PopupType.RecurringEventUniqueReward
            or PopupType.RecurringEventGenericClaimRewards
            or PopupType.RecurringEventInfo
            or PopupType.RecurringEventNewRace
            or PopupType.RecurringEventCurrencyConversion => PriorityLayer.RecurringEvent,
            PopupType.SeasonPassBonusBankFinish
            or PopupType.SeasonPassClaimRewards
            or PopupType.SeasonPassFinish
            or PopupType.SeasonPassGoldPass
            or PopupType.SeasonPassInfo
            or PopupType.SeasonPassLastChance
            or PopupType.SeasonPassMain
            or PopupType.SeasonPassStart
            or PopupType.SeasonPass => PriorityLayer.SeasonPass,
            PopupType.SegmentedDailyBundle => PriorityLayer.SegmentedDailyBundle,
            PopupType.StarterPack or PopupType.SpecialAddressableOffer => PriorityLayer.IAPOffer,
            PopupType.NewUI => PriorityLayer.NewUI,
            _ => PriorityLayer.Default,
        };

    /// <summary>
    /// The spread fills a new set from the arguments, so naming a screen twice has no effect.
    /// </summary>
    private static HashSet<ScreenType> Set(params ScreenType[] screens) => [.. screens];
}
