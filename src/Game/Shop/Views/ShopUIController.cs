/*
 * Fills the today, bundle and gem pages and scrolls to the section that the player needs.
 * RefreshUI is the one way to update them: it destroys the contents, fills the today page, then
 * either fills the money pages or hides the tabs, and last decides about the keeper. All four
 * events lead there, so sections have to be looked up again after each. Add records what it
 * creates in _sections, on which GetShopPart and OnShopOpened depend.
 */
namespace RibbonRoom;

/// <summary>Fills the shop's three pages with the sections that are due, and leads the player to the right one.</summary>
public sealed class ShopUIController
    : BaseSubscriber,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<ShelfEvents.Opened>,
        IEventReceiver<MetaEvent.ActiveSeasonStatusChange>,
        IEventReceiver<ItemRewardConvertEvent.UpdateRewardImages>
{
    private const float ShortBlockSeconds = 0.5f,
        ScrollSpeed = 1.5f;

    public ScrollSnapBehaviour Pager = null!;
    public Group Tabs = null!;
    public float TabsHeight;

    /// <summary>Minds the counter as long as the shelves leave her room.</summary>
    public Node Keeper = null!;
    public ScrollView TodayPage = null!,
        BundlesPage = null!,
        GemsPage = null!;

    /// <summary>
    /// May still list sections that have been destroyed since the last refresh, hence the IsAlive
    /// checks in its readers. Teasers are not entered.
    /// </summary>
    private readonly List<ShopBaseUIPartController> _sections = [];

    public ScrollView[] Pages => [TodayPage, BundlesPage, GemsPage];

    /// <summary>
    /// Does nothing while there is no store instance. The trigger comes from the shop popup that is
    /// active at the click, or is empty without one.
    /// </summary>
    public static void ClickAction(ShopBasePackage package) =>
        IAPController.Instance?.Buy(
            new(
                package.GetPlatformBasedPackageID(),
                IsInsideShopPopup: true,
                IsMeta: CurrentGame.IsHomeChosen,
                Trigger: PopupManager.GetActivePopup<ShopPopup>()?.GetTrigger() ?? ""
            )
        );

    /// <summary>
    /// Returns the first match in the order of adding, or null, which ScrollTo accepts.
    /// </summary>
    public T? GetShopPart<T>()
        where T : ShopBaseUIPartController => _sections.OfType<T>().FirstOrDefault(section => section.IsAlive());

    /// <summary>
    /// Walks a filtered copy, so a section may set off a refresh from here without breaking the
    /// loop.
    /// </summary>
    public void OnShopOpened() => _sections.FindAll(section => section.IsAlive()).ForEach(section => section.OnShopOpened());

    public void RefreshUI()
    {
        // The cards leave no room beside them to swipe on.
        Pager.ScrollView.DragsFromButtons = true;
        // Cleared along with the pages, so that no lookup finds a section from before the refresh.
        _sections.Clear();
        foreach (var page in Pages)
        {
            foreach (var child in page.Content.Children.ToList())
                child.Destroy();
        }

        FillTodayPage();
        if (IAPController.TakesPayments)
            FillMoneyPages(IAPController.Instance!);
        else
            KeepToTodayPage();
        // Looks for the hot sales section among those just added, so it must stay behind the
        // filling of the pages. Where payments are taken, the keeper is hidden in any case.
        Keeper.SetActive(!IAPController.TakesPayments && GetShopPart<ShopHotSalesView>() == null);
    }

    /// <summary>
    /// The today page follows the argument alone. Paging sideways also needs payments, and the lock
    /// is the reverse of the tabs' state, so swiping and tabs are allowed or barred together.
    /// </summary>
    public void SetScrolling(bool enable)
    {
        TodayPage.Vertical = enable;
        Pager.ScrollView.Horizontal = Tabs.Interactable = enable && IAPController.TakesPayments;
        Pager.IsLocked = !Tabs.Interactable;
    }

    public void ScrollTo(ShopBaseUIPartController? section)
    {
        // A null section, or one that lies in no scroll view, ends the call without a scroll.
        if (section?.Node.GetInParents<ScrollView>() is not { } page)
            return;
        // Uses the place of the page among its siblings as its number, so reordering the page
        // nodes changes where this leads. Both scrolls run at the same time, as neither is
        // awaited.
        Pager.LerpToPage(page.Node.SiblingIndex);
        page.FocusOnItemAsync(section.Node, ScrollSpeed).Forget();
    }

    /// <summary>Where gems cannot be bought, the player is left among the things that can be had.</summary>
    public void ScrollToGemCandidates()
    {
        if (IAPController.TakesPayments)
            ScrollTo(GetShopPart<ShopGemsController>());
    }

    public void OnFailNotEnoughGem(Node place)
    {
        // Where payments are not taken this does not scroll, and the warning is all that the
        // player sees.
        ScrollToGemCandidates();
        ShopHandler.Warn(place, "key_not_enough_gem");
    }

    /// <summary>Keeps a double click from paying twice.</summary>
    public void InputBlockForSmallInterval() => BlockBriefly().Forget();

    public void OnEvent(TaskEvent.LevelUpDismissed e) => RefreshUI();

    public void OnEvent(ShelfEvents.Opened e) => RefreshUI();

    public void OnEvent(MetaEvent.ActiveSeasonStatusChange e) => RefreshUI();

    public void OnEvent(ItemRewardConvertEvent.UpdateRewardImages e) => RefreshUI();

    /// <summary>
    /// Made without Add, so it gets no controller from here and is not reached by OnShopOpened.
    /// </summary>
    private static void AddTeaser(ScrollView page, string titleKey, string picture, int level) =>
        Views.Create<LockedShopSection>(nameof(LockedShopSection), page.Content).Initialize(titleKey, picture, level);

    private void FillTodayPage()
    {
        // Each feature returns the name of its view, or null if it has nothing to show. These
        // sections are added under the base type and get no Initialize call here, so they have to
        // fill themselves.
        foreach (var section in (CurrentGame.Features?.GetHandlers<IShopTileHandler>() ?? []).Select(feature => feature.GetShopSection()))
            if (section != null)
                Add<ShopBaseUIPartController>(section, TodayPage);

        var (supplies, sales) = (DailySuppliesHandler.Current, HotSalesHandler.Current);
        // Supplies that exist but are not active are announced with their unlock level. Without a
        // handler, nothing is shown.
        if (supplies is { IsActive: true })
            Add<ShopDailySuppliesController>("SuppliesSection", TodayPage).Initialize(supplies);
        else if (supplies != null)
            AddTeaser(TodayPage, "key_daily_supplies", "shop/bundle-2", supplies.UnlockedLevel);

        // The pattern fails on null at any step, so a missing manager, collection or sale leaves
        // the section out.
        if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is { CardSales: { CanCreateCardSales: true } cards })
        {
            var section = Add<ShopCardSalesController>("CardSalesSection", TodayPage);
            section.Title.Text = cards.Title;
            section.Initialize(cards);
        }

        // Unlike the supplies, an inactive sale is announced only while its level is still ahead.
        // With an unlock level of 12, a player at level 10 sees the teaser and one at level 12
        // sees nothing. A missing handler compares as false.
        if (sales is { IsActive: true })
            Add<ShopHotSalesView>("HotSalesSection", TodayPage).Initialize(sales);
        else if (sales?.UnlockedLevel > CurrentGame.PlayerLevel)
            AddTeaser(TodayPage, "key_hot_sales", "shop/sale-tag", sales.UnlockedLevel);
    }

    /// <summary>Where money buys nothing, the pages that ask for it stay out of sight.</summary>
    private void KeepToTodayPage()
    {
        Tabs.Node.SetActive(false);
        Node.SetOffsets(new(0, -TabsHeight), Vector2.Zero);
        // Hands back the current vertical state, so that this call changes nothing but the paging,
        // the tabs and the lock.
        SetScrolling(TodayPage.Vertical);
    }

    private void FillMoneyPages(IAPController store)
    {
        var catalogue = store.IAPPackagesConfig;
        if (store.IAPPackageManager.StarterPackActive())
            Add<ShopStarterPackController>("StarterPackSection", BundlesPage).Initialize([catalogue.GetStarterPackPackage()]);

        // The minimum level itself is enough: with 10, level 9 gets the teaser and level 10 the
        // bundles. A null or empty list adds no section.
        int bundleLevel = IAPPackageManager.GetDailyBundleMinimumLevel();
        if (CurrentGame.PlayerLevel < bundleLevel)
            AddTeaser(BundlesPage, "key_daily_bundles", "shop/bundle-3", bundleLevel);
        else if (store.GetActiveSegmentedDailyBundlePackages() is { Count: > 0 } bundles)
            Add<ShopDailyBundlesController>("DailyBundlesSection", BundlesPage).Initialize(bundles);

        Add<ShopGemsController>("GemsSection", GemsPage).Initialize(catalogue.GetShopGemPackages());
        if (NoAdsButtonController.IsOffered)
        {
            // Either package may be null if the section drops nulls as it does for other lists;
            // the order given here is the order of the cards.
            Add<ShopNoAdsController>("NoAdsSection", GemsPage)
                .Initialize([catalogue.GetShopNoAdsPackage(), catalogue.GetNoAdsBundlePackage()]);
        }
    }

    /// <summary>
    /// Sets the controller and records the section before handing it back, so a caller's Initialize
    /// can rely on both.
    /// </summary>
    private T Add<T>(string view, ScrollView page)
        where T : ShopBaseUIPartController
    {
        var section = Views.Create<T>(view, page.Content);
        section.ShopUIController = this;
        _sections.Add(section);
        return section;
    }

    private async Task BlockBriefly()
    {
        // The hold lasts until the method is left, so it is also released if Life ends the delay
        // before the half second is over.
        using var hold = ScreenInput.Hold();
        await Async.Delay(ShortBlockSeconds, Life);
    }
}
