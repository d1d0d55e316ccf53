namespace RibbonRoom;

/// <summary>One step of the trail: what it holds, and what it costs, if anything.</summary>
public sealed class EndlessTreasureStepCard : Component
{
    private const float DisappearSeconds = 0.22f,
        RewardIntervalSeconds = 0.2f,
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
        OpenStepGlow = null!;
    public Color FreeTextOutline,
        PaidTextOutline,
        LockedTextOutline;
    public string RewardTileViewName = "";
    public PurchaseButton PurchaseButton = null!;
    public Figure LockFigure = null!;
    public List<Sprite> ChestSpriteList = [];

    private const int MaxRewardsShownFromChest = 4;

    private List<RewardEntry> _rewards = [];
    private bool _isLocked;
    private EndlessTreasurePopup _popup = null!;

    /// <summary>None for a gift, nor for a step that this version of the game cannot sell.</summary>
    public ShopEndlessPackage? Package { get; private set; }

    public bool IsFree { get; private set; }

    public void Initialize(EndlessTreasureOfferData step, bool isLocked, EndlessTreasurePopup popup)
    {
        (_isLocked, _popup) = (isLocked, popup);
        Package = IAPController.GetPackagesConfig().GetEndlessPackages().Find(package => $"{package.ID}" == step.ProductId);
        IsFree = step.ProductId == EndlessTreasureLayout.FreePackageID;
        Background.Sprite = IsFree ? FreeBackground : PaidBackground;
        if (Package != null)
            PurchaseButton.SetPackage(_ => OnPurchaseClicked(), Package, skipStoreCheck: true);
        else
        {
            PurchaseButton.Node.GetComponentInChildren<Label>()!.Text = IsFree ? Localizer.GetText("key_free") : "…";
            PurchaseButton.Button.Clicked += OnPurchaseClicked;
        }

        UpdateButton();
        LockFigure.Node.SetActive(isLocked);
        OpenStepGlow.SetActive(!isLocked);
        CheckMark.SetActive(false);
        ShowRewards(step);
    }

    public void Unlock()
    {
        _isLocked = false;
        UpdateButton();
        PlayLockOpening().FireAndForget();
        OpenStepGlow.SetActive(true);
        SoundEffects.Play(SoundController.Sounds.EndlessLockAnimation);
        AnimationLoop.Named("Punch").StartAnimation(Node);
    }

    /// <summary>The rewards leap out of the card, one after the other.</summary>
    /// <param name="overlay">What lies above all cards.</param>
    public async Task PlayRewards(Node overlay)
    {
        PurchaseButton.Node.SetActive(false);
        OpenStepGlow.SetActive(false);
        CheckMark.SetActive(true);
        _ = AnimationLoop.Named("Arrive").StartAnimation(CheckMark);
        var tiles = RewardRow.Children.Zip(_rewards, CreateLeapingNodes).SelectMany(things => things).ToList();
        tiles.ForEach(tile => tile.SetParent(overlay));
        foreach (var tile in tiles)
        {
            tile.SetActive(true);
            SoundEffects.Play(SoundController.Sounds.EndlessRewardArrival);
            Effects.Play("GiftBurst", tile.WorldPosition);
            _ = tile.MoveAnchored(tile.AnchoredPosition + new Vector2(0, RewardLeapHeight), RewardLeapSeconds).SetEase(Ease.OutCubic);
            _ = tile.ScaleTo(tile.Scale * RewardLeapScale, RewardLeapSeconds)
                .SetEase(Ease.OutBack)
                .OnComplete(() => tile.ScaleTo(0, DisappearSeconds).SetEase(Ease.InBack).OnComplete(tile.Destroy));
            await Async.Delay(RewardIntervalSeconds, DestroyToken);
        }

        await Async.Delay(RewardLeapSeconds, DestroyToken);
    }

    /// <summary>A chest stays behind, and what was in it leaps out of its place.</summary>
    private IEnumerable<Node> CreateLeapingNodes(Node tile, RewardEntry prize)
    {
        if (prize is not { Kind: GameRewardType.RangeBasedChest, Contents: { Count: > 0 } contents })
            return [tile];
        tile.SetActive(false);
        return contents
            .Take(MaxRewardsShownFromChest)
            .Select(content =>
            {
                var thing = Views.Create<RewardView>(RewardTileViewName, Node);
                thing.ShowReward(content);
                thing.Node.WorldPosition = tile.WorldPosition;
                thing.Node.SetActive(false);
                return thing.Node;
            })
            .ToList();
    }

    public Tween Disappear() => Node.ScaleTo(0, DisappearSeconds).SetEase(Ease.InBack);

    private void UpdateButton() =>
        (ButtonPicture.Sprite, PurchaseButton.Node.GetComponentInChildren<Label>()!.Outline) =
            _isLocked ? (LockedButtonSprite, LockedTextOutline)
            : IsFree ? (FreeButtonSprite, FreeTextOutline)
            : (PaidButtonSprite, PaidTextOutline);

    private async Task PlayLockOpening()
    {
        await LockFigure.PlayClipToEnd("open");
        LockFigure.Node.SetActive(false);
    }

    private void OnPurchaseClicked()
    {
        if (!_isLocked)
            _popup.ClaimOrBuyStep(this);
        else
        {
            AnimationLoop.PlayLockedShake(LockFigure.Node);
            ShopHelper.ShowWarning(PurchaseButton.Node, "key_endlessfortune_warning");
        }
    }

    /// <summary>A box of the board tells what it will give.</summary>
    private static RewardEntry AddBoxContents(RewardEntry prize)
    {
        if (
            CurrentGame.MainBoardData.GetBoardItemData(prize.Id, prize.Level, skipWarning: true)
            is not BoardItemChestSpawner { IsBackupChest: false } box
        )
            return prize;
        var gifts = box.GetSpawnedItems()!.Select(gift => gift.itemData).OfType<BoardItemData>().CountBy(gift => gift);
        return prize with
        {
            Caption = "",
            Contents = [.. gifts.Select(kind => RewardEntry.CreateItem(kind.Key.SetID, kind.Key.Level, kind.Value))],
        };
    }

    /// <summary>A chest keeps to itself what is in it, until it is asked.</summary>
    private void ShowRewards(EndlessTreasureOfferData step)
    {
        _rewards = step.GetValidEntries();
        foreach (var prize in _rewards)
            Views
                .Create<RewardView>(RewardTileViewName, RewardRow)
                .ShowReward(
                    prize.Kind switch
                    {
                        GameRewardType.RangeBasedChest => prize with
                        {
                            Sprite = ChestSpriteList[Math.Clamp(step.ChestSpriteIndex, 1, ChestSpriteList.Count) - 1],
                        },
                        GameRewardType.Item => AddBoxContents(prize),
                        _ => prize,
                    },
                    opensTooltip: true
                );
        var width = RewardRow.Children.Sum(tile => tile.Size.X);
        RewardRow.Scale *= MathF.Min(1, RewardRow.Size.X / width);
    }
}
