/*
 * Presents one step of the trail, with its rewards, button and lock, and plays its animations.
 * Initialize sets the look from the product ID and creates a reward tile per entry in _rewards.
 * Clicks on a locked card are answered here with a warning, while the others go to the popup,
 * which decides whether to claim or buy. The popup also drives the later life of the card: Unlock
 * when it becomes the first, then AnimateRewardsOutOfCard, PlayDisappearAnimation and the
 * destruction of the node.
 */
namespace RibbonRoom;

public sealed class EndlessTreasureStepCard : Component
{
    private const float DisappearAnimationSeconds = 0.22f,
        SecondsBetweenRewardLeaps = 0.2f,
        RewardLeapSeconds = 0.34f,
        RewardLeapHeight = 120,
        RewardLeapScale = 1.5f;

    public Picture Background = null!,
        ButtonPicture = null!;
    public Sprite FreeBackground = null!,
        PaidBackground = null!,
        FreeButtonSprite = null!,
        PaidButtonSprite = null!,
        LockedButtonSprite = null!;
    public Node RewardRow = null!,
        CheckMark = null!,
        CurrentStepGlow = null!;
    public Color FreeTextOutline,
        PaidTextOutline,
        LockedTextOutline;
    public string RewardTileViewName = "";
    public PurchaseButton PurchaseButton = null!;
    public Figure LockFigure = null!;
    public List<Sprite> ChestSpriteList = [];

    /// <summary>
    /// A chest with six kinds of contents shows the first four leaping out.
    /// </summary>
    private const int MaxLeapingChestRewards = 4;

    /// <summary>
    /// The entries as the step supplies them, in the order of the tiles in RewardRow. Changes made
    /// for display, such as box contents, are not stored here, so a box from the board leaps as a
    /// single tile.
    /// </summary>
    private List<RewardEntry> _rewards = [];
    private bool _isLocked;
    private EndlessTreasurePopup _popup = null!;

    /// <summary>The package that pays for the step. Null for a free step and for a step that this version cannot sell.</summary>
    public ShopEndlessTreasurePackage? Package { get; private set; }

    public bool IsFree { get; private set; }

    /// <summary>
    /// Call it once per card, because it adds a click handler and reward tiles and multiplies the
    /// scale of the row.
    /// </summary>
    public void Initialize(RewardBundleData step, bool isLocked, EndlessTreasurePopup popup)
    {
        _isLocked = isLocked;
        _popup = popup;
        // Package IDs are compared as text because ProductId is a string that can also hold the
        // free marker.
        Package = IAPController.GetPackagesConfig().GetEndlessTreasurePackages().Find(package => $"{package.ID}" == step.ProductId);
        IsFree = step.ProductId == EndlessTreasureTrail.FreeStepProductId;
        Background.Sprite = IsFree ? FreeBackground : PaidBackground;
        InitializePurchaseButton();

        UpdatePurchaseButtonStyle();
        LockFigure.Node.SetActive(isLocked);
        CurrentStepGlow.SetActive(!isLocked);
        CheckMark.SetActive(false);
        ShowRewards(step);
    }

    private void InitializePurchaseButton()
    {
        // Availability isn't checked here, since the popup checks it when the player clicks.
        // Without a package, the label and the click handler are set by hand.
        if (Package != null)
            PurchaseButton.SetPackage(_ => OnPurchaseClicked(), Package, skipAvailabilityCheck: true);
        else
        {
            PurchaseButton.Node.GetComponentInChildren<Label>()!.Text = IsFree ? Localizer.GetText("key_free") : "…";
            PurchaseButton.Button.Clicked += OnPurchaseClicked;
        }
    }

    public void Unlock()
    {
        // Must change before the button style is updated, because the style depends on it.
        _isLocked = false;
        UpdatePurchaseButtonStyle();
        // Not awaited, so the popup can add the next card while the lock opens.
        PlayLockOpeningAnimation().FireAndForget();
        CurrentStepGlow.SetActive(true);
        SoundEffects.Play(SoundController.Sounds.EndlessLockAnimation);
        AnimationPreset.GetByName("Punch").StartAnimation(Node);
    }

    /// <summary>Moves the rewards out of the card, one after the other.</summary>
    /// <param name="animationParent">A node above all cards.</param>
    public async Task AnimateRewardsOutOfCard(Node animationParent)
    {
        ShowStepAsClaimed();
        List<Node> tiles = [];
        // Tiles and rewards are paired by position, which relies on ShowRewards having created
        // them in the same order.
        foreach (var (tile, reward) in RewardRow.Children.Zip(_rewards))
            tiles.AddRange(CreateLeapingRewardNodes(tile, reward));
        // Done after the loop, because it takes tiles out of the row that the loop walks through.
        tiles.ForEach(tile => tile.SetParent(animationParent));
        foreach (var tile in tiles)
        {
            PlayRewardLeap(tile);
            // Three tiles take 3 × 0.2 + 0.34 = 0.94 seconds in all, including the wait below for
            // the last leap.
            await Async.Delay(SecondsBetweenRewardLeaps, DestroyToken);
        }

        await Async.Delay(RewardLeapSeconds, DestroyToken);
    }

    private static void PlayRewardLeap(Node tile)
    {
        // Chest contents were created hidden and appear when their turn comes.
        tile.SetActive(true);
        SoundEffects.Play(SoundController.Sounds.EndlessRewardArrival);
        VisualEffects.Play("GiftBurst", tile.WorldPosition);
        _ = tile.MoveToAnchoredPosition(tile.AnchoredPosition + new Vector2(0, RewardLeapHeight), RewardLeapSeconds).SetEase(Ease.OutCubic);
        // The tile grows for 0.34 seconds, shrinks for 0.22 and then destroys itself, so nobody
        // else has to clean it up.
        _ = tile.ScaleTo(tile.Scale * RewardLeapScale, RewardLeapSeconds)
            .SetEase(Ease.OutBack)
            .OnComplete(() => tile.ScaleTo(0, DisappearAnimationSeconds).SetEase(Ease.InBack).OnComplete(tile.Destroy));
    }

    private void ShowStepAsClaimed()
    {
        PurchaseButton.Node.SetActive(false);
        CurrentStepGlow.SetActive(false);
        CheckMark.SetActive(true);
        _ = AnimationPreset.GetByName("Arrive").StartAnimation(CheckMark);
    }

    /// <summary>Returns the nodes to animate. A chest stays hidden, and its contents are animated.</summary>
    private List<Node> CreateLeapingRewardNodes(Node tile, RewardEntry reward)
    {
        // A chest whose contents are null or empty leaps as its own tile.
        var isFilledChest = reward.Kind == RewardKind.RangeBasedChest && reward.ChestContents is { Count: > 0 };
        if (!isFilledChest)
            return [tile];
        tile.SetActive(false);
        List<Node> contentNodes = [];
        foreach (var content in reward.ChestContents!.Take(MaxLeapingChestRewards))
        {
            // Created under the card rather than in RewardRow, so the row keeps one child per
            // reward while the caller goes through it.
            var view = ViewFactory.Create<RewardView>(RewardTileViewName, Node);
            view.ShowReward(content);
            view.Node.WorldPosition = tile.WorldPosition;
            view.Node.SetActive(false);
            contentNodes.Add(view.Node);
        }
        return contentNodes;
    }

    /// <summary>
    /// Returns the tween so that the popup can wait for its end before it destroys the node.
    /// </summary>
    public Tween PlayDisappearAnimation() => Node.ScaleTo(0, DisappearAnimationSeconds).SetEase(Ease.InBack);

    private void UpdatePurchaseButtonStyle()
    {
        // The lock comes first, so a locked free step looks locked rather than free.
        if (_isLocked)
            SetButtonStyle(LockedButtonSprite, LockedTextOutline);
        else if (IsFree)
            SetButtonStyle(FreeButtonSprite, FreeTextOutline);
        else
            SetButtonStyle(PaidButtonSprite, PaidTextOutline);
    }

    private void SetButtonStyle(Sprite sprite, Color textOutline)
    {
        ButtonPicture.Sprite = sprite;
        PurchaseButton.Node.GetComponentInChildren<Label>()!.Outline = textOutline;
    }

    private async Task PlayLockOpeningAnimation()
    {
        // The lock stays visible until its clip has ended.
        await LockFigure.PlayClipToEnd("open");
        LockFigure.Node.SetActive(false);
    }

    private void OnPurchaseClicked()
    {
        if (!_isLocked)
            _popup.ClaimOrBuyStep(this);
        else
        {
            AnimationPreset.ShakeToShowNodeIsLocked(LockFigure.Node);
            ShopHelper.ShowWarningAtNode(PurchaseButton.Node, "key_endlessfortune_warning");
        }
    }

    private Sprite GetChestSprite(RewardBundleData step)
    {
        // The index counts from 1, and values out of range take the nearest sprite: with three
        // sprites, 0 gives the first and 5 the third. The list must not be empty, because
        // Math.Clamp throws if the maximum is below the minimum.
        int chestNumber = Math.Clamp(step.ChestSpriteIndex, 1, ChestSpriteList.Count);
        return ChestSpriteList[chestNumber - 1];
    }

    /// <summary>Adds the contents of a box from the board to the tooltip.</summary>
    private static RewardEntry CreateRewardWithBoxContents(RewardEntry reward)
    {
        var item = CurrentGame.MainBoardData.GetItemInCurrentChainVersion(reward.Id, reward.ItemLevel, skipWarning: true);
        // Items that aren't chests, and backup chests, are shown as they are.
        if (item is not ChestBoardItem { IsBackupChest: false } box)
            return reward;
        // Equal items are merged into one entry with a count: A, A, B becomes A twice and B once.
        var countsByItem = box.GetSpawnableItems()!.Select(spawned => spawned.Item).OfType<BoardItemData>().CountBy(item => item);
        return reward with
        {
            AmountText = "",
            ChestContents = [.. countsByItem.Select(entry => RewardEntry.CreateForItem(entry.Key.SetID, entry.Key.Level, entry.Value))],
        };
    }

    /// <summary>Shows the rewards. The contents of a chest are only in its tooltip.</summary>
    private void ShowRewards(RewardBundleData step)
    {
        _rewards = step.GetValidRewards();
        foreach (var reward in _rewards)
        {
            var shownReward = reward.Kind switch
            {
                RewardKind.RangeBasedChest => reward with { Sprite = GetChestSprite(step) },
                RewardKind.Item => CreateRewardWithBoxContents(reward),
                _ => reward,
            };
            ViewFactory.Create<RewardView>(RewardTileViewName, RewardRow).ShowReward(shownReward, opensTooltip: true);
        }
        var width = RewardRow.Children.Sum(tile => tile.Size.X);
        // Shrinks the row if the tiles are too wide but doesn't enlarge it: a row of 300 with
        // tiles of 400 in total is scaled by 0.75, and with tiles of 200 by 1.
        RewardRow.Scale *= MathF.Min(1, RewardRow.Size.X / width);
    }
}
