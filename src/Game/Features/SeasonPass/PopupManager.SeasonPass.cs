/*
 * Opens the season pass popups, either at once through ShowNow or in turn through
 * EnqueueForSeason. TryQueueSeasonPassTutorial chooses between the queued tutorial and the queued
 * start popup from the saved record. Several of the popups are the same class,
 * SeasonPassGenericPopup, and differ in the content value, which also selects the view template.
 * Queued requests carry a condition that ties them to the season they were made for.
 */
using PassType = VevazAzovaz.Shop.ShopSeasonPassPackage.SeasonPassPackageType;

namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>
    /// The condition also fails while this popup is active, which keeps a second one from opening
    /// on top of it.
    /// </summary>
    public static void ShowSeasonPassMain(ActiveSeason activeSeason) =>
        ShowNow(
            PopupType.SeasonPassMain,
            () => Factory.Show<SeasonPassUIController>(true, popup => popup.Initialize(activeSeason)),
            () => activeSeason.Available && !IsPopupActive<SeasonPassUIController>()
        );

    public static void ShowSeasonPassInfo(ActiveSeason activeSeason) =>
        ShowNow(
            PopupType.SeasonPassInfo,
            () => Factory.Show<SeasonPassInfoPopup>(true, popup => popup.Initialize(activeSeason)),
            () => activeSeason.Available
        );

    public static void ShowSeasonPassFinish(ActiveSeason activeSeason) =>
        ShowSeasonPassGeneric(PopupType.SeasonPassFinish, activeSeason, SeasonPassGenericContent.FINISH);

    public static void ShowSeasonPassClaimRewards(ActiveSeason activeSeason) =>
        ShowSeasonPassGeneric(PopupType.SeasonPassClaimRewards, activeSeason, SeasonPassGenericContent.CLAIM_REWARDS);

    public static void ShowSeasonPassBonusBankFinish(ActiveSeason activeSeason) =>
        ShowSeasonPassGeneric(PopupType.SeasonPassBonusBankFinish, activeSeason, SeasonPassGenericContent.BONUS_BANK_FINISH);

    public static void ShowSeasonPassLastChance(ActiveSeason activeSeason) =>
        ShowSeasonPassGeneric(PopupType.SeasonPassLastChance, activeSeason, SeasonPassGenericContent.LAST_CHANCE);

    /// <summary>
    /// The values are isPopup, isMeta, goldPassTrigger, isShopPopup and isEnergyShop, in this
    /// order. The compiler won't notice if two of the bools are swapped.
    /// </summary>
    public static void ShowSeasonGoldPassPurchase(ActiveSeason activeSeason) =>
        ShowSeasonGoldPassPurchase(activeSeason, false, false, "", false, false);

    /// <summary>From elsewhere than the season's own popups, to which the player returns if she does not buy.</summary>
    public static void ShowSeasonGoldPassPurchase(
        ActiveSeason activeSeason,
        bool isPopup,
        bool isMeta,
        string goldPassTrigger,
        bool isShopPopup,
        bool isEnergyShop
    ) =>
        ShowSeasonPassGeneric(
            PopupType.SeasonPassGoldPass,
            activeSeason,
            SeasonPassGenericContent.GOLD_PASS_PURCHASE,
            new(isMeta, isPopup, isEnergyShop, goldPassTrigger, isShopPopup)
        );

    /// <summary>
    /// Takes the season when the popup is initialized, not when this is called, and passes no
    /// condition on availability.
    /// </summary>
    public static void ShowSeasonPassPurchaseSuccess(PassType packageType) =>
        ShowNow(PopupType.SeasonPassPurchaseSuccess, () =>
            Factory.Show<SeasonPassPurchaseSuccessPopup>(true, popup =>
                popup.Initialize(MasterController.Instance.ActiveSeason, packageType)
            )
        );

    public static void ShowSeasonPassStart(ActiveSeason activeSeason) =>
        EnqueueForSeason(PopupType.SeasonPassStart, activeSeason, () =>
            Factory.ShowSeasonPassGeneric(activeSeason, SeasonPassGenericContent.START, new(), isUserClick: false)
        );

    /// <summary>
    /// Shares its popup type with the start popup. EnqueueForSeason removes the request of the same
    /// type first, so the tutorial and the start popup replace each other instead of both waiting.
    /// </summary>
    public static void ShowSeasonPassTutorial(ActiveSeason activeSeason) =>
        EnqueueForSeason(
            PopupType.SeasonPassStart,
            activeSeason,
            () => Lessons.Start(TutorialIndex.SeasonIcon, [activeSeason]),
            isLesson: true
        );

    /// <summary>As if the player had tapped the icon: she was looking at it.</summary>
    public static void ShowSeasonPassButtonLogic(ActiveSeason activeSeason) =>
        EnqueueForSeason(PopupType.SeasonPass, activeSeason, () => SeasonPassHandler.Current?.SeasonPassClicked(), isAsked: true);

    /// <summary>Queues whatever the season in force has to say: its lesson or its welcome.</summary>
    public static void TryQueueSeasonPassTutorial()
    {
        var season = MasterController.Instance.ActiveSeason;
        // Also stops if there is no season or no saved record for it.
        if (season is not { Available: true, SeasonPassItemEntity: { Removed: false } record })
            return;
        if (record.IsFinished)
            return;
        // A pending tutorial goes first, even if the season was opened before. The start popup is
        // left out of this call and can be queued by a later one if the season is still unopened
        // then.
        if (Lessons.IsPending(TutorialIndex.SeasonIcon))
            ShowSeasonPassTutorial(season);
        else if (!record.IsOpenedBefore)
            ShowSeasonPassStart(season);
    }

    /// <summary>By the time its turn comes the season may be another, or none.</summary>
    private static void EnqueueForSeason(
        PopupType kind,
        ActiveSeason season,
        PopupOpenAction open,
        bool isLesson = false,
        bool isAsked = false
    )
    {
        // Kept as a plain value, because the season object can hold other data later. If it is
        // queued with ID 12 and holds 13 when its turn comes, the condition fails. Without data
        // both IDs are null and equal, so only Available decides.
        int? id = season.ActiveSeasonData?.ID;
        RemoveRequest(kind);
        var request = PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(kind, open, () =>
            season.Available && season.ActiveSeasonData?.ID == id
        );
        // True for the start popup, false for the tutorial and for the request that acts like a
        // tap on the icon.
        request.ComesByItself = !isLesson && !isAsked;
        if (isLesson)
            request.Lesson = TutorialIndex.SeasonIcon;
        Enqueue(request);
    }

    /// <summary>
    /// Callers that give no origin get the default one. Availability is checked through the
    /// condition, not before the call.
    /// </summary>
    private static void ShowSeasonPassGeneric(
        PopupType kind,
        ActiveSeason season,
        SeasonPassGenericContent content,
        SeasonPassOrigin origin = default
    ) => ShowNow(kind, () => Factory.ShowSeasonPassGeneric(season, content, origin, isUserClick: true), () => season.Available);
}

public sealed partial class PopupFactory
{
    /// <summary>
    /// Requests through ShowNow pass true for isUserClick, the queued start popup passes false.
    /// </summary>
    public void ShowSeasonPassGeneric(ActiveSeason season, SeasonPassGenericContent content, SeasonPassOrigin origin, bool isUserClick) =>
        Show<SeasonPassGenericPopup>(
            isUserClick,
            popup => popup.Initialize(season, content, origin),
            template: SeasonPassGenericPopup.ViewFor(content)
        );
}
