/*
 * Builds the shop's three pages and moves the player between them. RebuildSections throws
 * everything away and builds it again, and each subscribed event simply calls it, so no section is
 * patched in place and a reference to one goes stale with the next rebuild. Features add their own
 * sections to the today page through the public Add methods, while the bundle and gem pages are
 * filled here if payments can be taken. Sections made by AddSection are kept in _sections, which
 * the search, the opening call and the shopkeeper rely on.
 */
namespace RibbonRoom;

public sealed class ShopPagesController
    : GameComponent,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<ShopShelfEvents.ShelfAvailabilityChanged>,
        IEventReceiver<HomeScreenEvents.ActiveSeasonChanged>,
        IEventReceiver<ItemRewardConversionEvents.UpdateRewardImages>
{
    private const float DoubleClickBlockSeconds = 0.5f,
        ScrollSpeed = 1.5f;

    public PagedScroller PageScroller = null!;
    public Group Tabs = null!;
    public float TabsHeight;

    /// <summary>A figure that fills the empty space if the shop has only few sections.</summary>
    public Node Shopkeeper = null!;
    public ScrollView TodayPage = null!,
        BundlesPage = null!,
        GemsPage = null!;

    /// <summary>
    /// Holds what AddSection made since the last rebuild. A section may have destroyed itself in
    /// the meantime, so readers check IsAlive.
    /// </summary>
    private readonly List<ShopSection> _sections = [];

    public ScrollView[] Pages => [TodayPage, BundlesPage, GemsPage];

    /// <summary>
    /// Without a store instance the click does nothing. The analytics reason is read from the open
    /// shop popup at the time of the click, and is empty if there is none.
    /// </summary>
    public static void BuyPackage(ShopPackage package) =>
        IAPController.Instance?.PurchaseProcess.StartPurchase(
            new(
                package.GetProductId(),
                IsInsideShopPopup: true,
                IsOnHomeScreen: CurrentGame.IsHomeScreenSelected,
                PurchaseReasonForAnalytics: PopupManager.FindActivePopup<ShopPopup>()?.GetOpenReason() ?? ""
            )
        );

    /// <summary>
    /// Null if no such section was due at the last rebuild, or if it has since been destroyed.
    /// </summary>
    public T? FindSection<T>()
        where T : ShopSection => _sections.OfType<T>().FirstOrDefault(section => section.IsAlive());

    /// <summary>
    /// FindAll returns a new list, so a section that causes a rebuild from its OnShopOpened does
    /// not change the list being walked.
    /// </summary>
    public void OnShopOpened() => _sections.FindAll(section => section.IsAlive()).ForEach(section => section.OnShopOpened());

    public void RebuildSections()
    {
        // Lets the player start a swipe on a button.
        PageScroller.ScrollView.CanScrollByDraggingButtons = true;
        // The list and the page contents are emptied together; otherwise _sections would keep
        // entries for destroyed nodes. The loop goes through the children and not the list, since
        // locked sections are not in the list.
        _sections.Clear();
        foreach (var page in Pages)
        {
            foreach (var child in page.Content.Children.ToList())
                child.Destroy();
        }

        AddSectionsToTodayPage();
        if (IAPController.CanTakePayments)
            AddSectionsToRealMoneyPages(IAPController.Instance!);
        else
            HideRealMoneyPages();
        // Has to come after the sections are added, because it asks them whether one fills the
        // page.
        Shopkeeper.SetActive(!IAPController.CanTakePayments && !_sections.Exists(section => section.FillsPage));
    }

    /// <summary>
    /// Enabling restores sideways paging only where payments can be taken; elsewhere just the today
    /// page scrolls. Tabs and pager lock follow the same value, so the tabs cannot lead to a page
    /// that swiping cannot reach.
    /// </summary>
    public void SetScrollingEnabled(bool isEnabled)
    {
        TodayPage.Vertical = isEnabled;
        PageScroller.ScrollView.Horizontal = Tabs.Interactable = isEnabled && IAPController.CanTakePayments;
        PageScroller.IsScrollingLocked = !Tabs.Interactable;
    }

    public void ScrollToSection(ShopSection? section)
    {
        // Null and a section outside a scroll view are both ignored, so the result of FindSection
        // can be passed unchecked.
        if (section?.Node.GetComponentInParents<ScrollView>() is not { } page)
            return;
        // The page number is the page's place among its siblings, so the nodes must stand in the
        // order that the scroller counts. The scroll within the page is started without waiting
        // for the page change.
        PageScroller.ScrollToPage(page.Node.SiblingIndex);
        page.ScrollToNode(section.Node, ScrollSpeed).FireAndForget();
    }

    /// <summary>Scrolls to the gem packs, if gems can be bought.</summary>
    public void ScrollToGemPacks()
    {
        if (IAPController.CanTakePayments)
            ScrollToSection(FindSection<ShopGemsSection>());
    }

    public void OnNotEnoughGems(Node node)
    {
        ScrollToGemPacks();
        ShopHelper.ShowWarningAtNode(node, "key_not_enough_gem");
    }

    /// <summary>Blocks the input for a moment, so that a double click does not buy twice.</summary>
    public void BlockInputBriefly() => BlockInputAfterClick().FireAndForget();

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => RebuildSections();

    public void OnEvent(ShopShelfEvents.ShelfAvailabilityChanged e) => RebuildSections();

    public void OnEvent(HomeScreenEvents.ActiveSeasonChanged e) => RebuildSections();

    public void OnEvent(ItemRewardConversionEvents.UpdateRewardImages e) => RebuildSections();

    /// <summary>Adds the section of a feature. For <see cref="IFeatureWithShopSection"/>.</summary>
    public T AddSectionToTodayPage<T>(string viewName)
        where T : ShopSection => AddSection<T>(viewName, TodayPage);

    /// <summary>Shows at which level the player unlocks a feature's section. For <see cref="IFeatureWithShopSection"/>.</summary>
    public void AddLockedSectionToTodayPage(string titleKey, string imageName, int unlockLevel) =>
        AddLockedSection(TodayPage, titleKey, imageName, unlockLevel);

    /// <summary>
    /// Does not go through AddSection, so FindSection and OnShopOpened pass it by.
    /// </summary>
    private static void AddLockedSection(ScrollView page, string titleKey, string imageName, int unlockLevel) =>
        ViewFactory.Create<LockedShopSection>(nameof(LockedShopSection), page.Content).Initialize(titleKey, imageName, unlockLevel);

    private void AddSectionsToTodayPage()
    {
        // Without features the page stays empty. Lower ShopSectionOrder values come first, and
        // each feature decides for itself what to add.
        var features = CurrentGame.Features?.GetHandlers<IFeatureWithShopSection>() ?? [];
        foreach (var feature in features.OrderBy(feature => feature.ShopSectionOrder))
            feature.AddShopSection(this);
    }

    private void HideRealMoneyPages()
    {
        Tabs.Node.SetActive(false);
        Node.SetOffsets(new(0, -TabsHeight), Vector2.Zero);
        // Passing the current vertical state leaves that as it is, and has the method switch off
        // paging and tabs.
        SetScrollingEnabled(TodayPage.Vertical);
    }

    private void AddSectionsToRealMoneyPages(IAPController store)
    {
        var catalogue = store.IAPPackagesConfig;
        if (store.ShopOfferManager.IsStarterPackActive())
            AddSection<ShopStarterPackSection>("StarterPackSection", BundlesPage).Initialize([catalogue.FindStarterPack()]);

        // With a minimum level of 10, a player at level 9 sees the locked section and one at level
        // 10 sees the bundles. If there are none today, no section is added.
        int bundleLevel = ShopOfferManager.GetMinPlayerLevelForDailyBundles();
        if (CurrentGame.PlayerLevel < bundleLevel)
            AddLockedSection(BundlesPage, "key_daily_bundles", "shop/bundle-3", bundleLevel);
        else if (ShopOfferManager.GetTodaysDailyBundles() is { Count: > 0 } bundles)
            AddSection<ShopDailyBundlesSection>("DailyBundlesSection", BundlesPage).Initialize(bundles);

        AddSection<ShopGemsSection>("GemsSection", GemsPage).Initialize(catalogue.GetShopGemPackagesSortedByPrice());
        if (NoAdsHomeIcon.CanBuyNoAds)
        {
            AddSection<ShopNoAdsSection>("NoAdsSection", GemsPage)
                .Initialize([catalogue.GetShopNoAdsPackage(), catalogue.GetNoAdsBundlePackage()]);
        }
    }

    /// <summary>
    /// The controller is set before the section is returned, so the caller's Initialize can already
    /// use it.
    /// </summary>
    private T AddSection<T>(string viewName, ScrollView page)
        where T : ShopSection
    {
        var section = ViewFactory.Create<T>(viewName, page.Content);
        section.PagesController = this;
        _sections.Add(section);
        return section;
    }

    private async Task BlockInputAfterClick()
    {
        // The block is released when the method ends, after half a second or earlier if the
        // component is destroyed and the token ends the delay.
        using var hold = InputBlocker.Block();
        await Async.Delay(DoubleClickBlockSeconds, DestroyToken);
    }
}
