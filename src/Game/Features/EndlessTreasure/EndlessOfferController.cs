/*
 * Draws one card of the endless trail and plays its stages. Initialize must come first: it stores
 * the trail, matches the step with a store package and builds the reward tiles. A click on an open
 * card goes to the trail's Take, while a locked card refuses it. Unlock opens the card,
 * ProcessRewards sends its rewards flying, and Leave shrinks it away. ShowRewards and
 * ProcessRewards share the list of prizes, which is matched with the tiles by position.
 */
namespace RibbonRoom;

/// <summary>One step of the trail: what it holds, and what it costs, if anything.</summary>
public sealed class EndlessOfferController : Component
{
    private const float LeaveSeconds = 0.22f,
        LeapInterval = 0.2f,
        LeapSeconds = 0.34f,
        LeapHeight = 120,
        LeapScale = 1.5f;

    public Picture Background = null!,
        ButtonFace = null!;
    public Sprite FreeBackground = null!,
        PaidBackground = null!,
        FreeFace = null!,
        PaidFace = null!,
        LockedFace = null!;
    public Node Rewards = null!,
        Tick = null!,
        Light = null!;
    public Color FreeRim,
        PaidRim,
        LockedRim;
    public string RewardTile = "";
    public PurchaseButton PurchaseButton = null!;
    public Figure Lock = null!;
    public List<Sprite> ChestSpriteList = [];

    private const int MostOutOfAChest = 4;

    /// <summary>
    /// The prizes as read from the step, in the order of the tiles under Rewards. ProcessRewards
    /// pairs the two by position, so Rewards must hold no other children and neither order may
    /// change alone.
    /// </summary>
    private List<RewardEntry> _prizes = [];
    private bool _isLocked;
    private EndlessTreasureUIController _trail = null!;

    /// <summary>None for a gift, nor for a step that this version of the game cannot sell.</summary>
    public ShopEndlessPackage? Package { get; private set; }

    public bool IsFree { get; private set; }

    /// <summary>
    /// Call it once per card: a second call would add more tiles under Rewards and, on a card
    /// without a package, a second click handler.
    /// </summary>
    public void Initialize(EndlessTreasureOfferData step, bool isLocked, EndlessTreasureUIController trail)
    {
        (_isLocked, _trail) = (isLocked, trail);
        // The package ID is compared as text because ProductId may also be the word for a free
        // step, which matches no package.
        Package = IAPController.GetIAPConfig().GetEndlessPackages().Find(package => $"{package.ID}" == step.ProductId);
        IsFree = step.ProductId == EndlessLayout.FreePackageID;
        Background.Sprite = IsFree ? FreeBackground : PaidBackground;
        if (Package != null)
            PurchaseButton.SetButtonAction(_ => PurchaseClicked(), Package, specialCheck: true);
        else
        {
            // A step that is neither free nor matched by a package shows only an ellipsis, and its
            // click still reaches PurchaseClicked.
            PurchaseButton.Node.GetInChildren<Label>()!.Text = IsFree ? Localizer.Text("key_free") : "…";
            PurchaseButton.Button.Clicked += PurchaseClicked;
        }

        ShowFace();
        Lock.Node.SetActive(isLocked);
        Light.SetActive(!isLocked);
        Tick.SetActive(false);
        ShowRewards(step);
    }

    public void Unlock()
    {
        // Cleared before ShowFace, which reads it. The lock's animation is not awaited, so the
        // card already takes clicks while the lock is still opening.
        _isLocked = false;
        ShowFace();
        OpenLock().Forget();
        Light.SetActive(true);
        SoundRaiser.Raise(SoundController.Sounds.EndlessLockAnimation);
        AnimationLoop.Named("Punch").StartAnim(Node);
    }

    /// <summary>The rewards leap out of the card, one after the other.</summary>
    /// <param name="stage">What lies above all cards.</param>
    public async Task ProcessRewards(Node stage)
    {
        PurchaseButton.Node.SetActive(false);
        Light.SetActive(false);
        Tick.SetActive(true);
        _ = AnimationLoop.Named("Arrive").StartAnim(Tick);
        // ToList completes the walk before any tile moves: OpenUp creates and hides nodes as it
        // goes, and the next step takes children away from Rewards.
        var tiles = Rewards.Children.Zip(_prizes, OpenUp).SelectMany(things => things).ToList();
        tiles.ForEach(tile => tile.SetParent(stage));
        foreach (var tile in tiles)
        {
            // Needed for things out of a chest, which OpenUp creates hidden so that each appears
            // only at its turn.
            tile.SetActive(true);
            SoundRaiser.Raise(SoundController.Sounds.EndlessRewardArrival);
            Effects.Play("GiftBurst", tile.WorldPosition);
            _ = tile.MoveAnchored(tile.AnchoredPosition + new Vector2(0, LeapHeight), LeapSeconds).With(Ease.OutCubic);
            _ = tile.ScaleTo(tile.Scale * LeapScale, LeapSeconds)
                .With(Ease.OutBack)
                .OnComplete(() => tile.ScaleTo(0, LeaveSeconds).With(Ease.InBack).OnComplete(tile.Destroy));
            await Async.Delay(LeapInterval, Life);
        }

        // The loop has already waited 0.2 s after the last tile, so three tiles take 3 × 0.2 +
        // 0.34 = 0.94 s. The last one is then about to finish shrinking, as a tile needs 0.34 +
        // 0.22 = 0.56 s.
        await Async.Delay(LeapSeconds, Life);
    }

    /// <summary>A chest stays behind, and what was in it leaps out of its place.</summary>
    private IEnumerable<Node> OpenUp(Node tile, RewardEntry prize)
    {
        // Only a range-based chest with contents is opened. An empty one leaps as it is, and so
        // does a box of the board, whose contents were added only to the entry shown on the tile
        // and not to the one in _prizes.
        if (prize is not { Kind: GameRewardType.RangeBasedChest, Contents: { Count: > 0 } contents })
            return [tile];
        tile.SetActive(false);
        // The limit concerns only the animation: of six things in a chest, four leap out.
        return contents
            .Take(MostOutOfAChest)
            .Select(content =>
            {
                var thing = Views.Create<BaseRewardImage>(RewardTile, Node);
                thing.Show(content);
                thing.Node.WorldPosition = tile.WorldPosition;
                thing.Node.SetActive(false);
                return thing.Node;
            })
            .ToList();
    }

    public Tween Leave() => Node.ScaleTo(0, LeaveSeconds).With(Ease.InBack);

    /// <summary>
    /// Locked comes before free or paid, so _isLocked and IsFree must both be set before this is
    /// called.
    /// </summary>
    private void ShowFace() =>
        (ButtonFace.Sprite, PurchaseButton.Node.GetInChildren<Label>()!.Outline) =
            _isLocked ? (LockedFace, LockedRim)
            : IsFree ? (FreeFace, FreeRim)
            : (PaidFace, PaidRim);

    private async Task OpenLock()
    {
        // The lock is hidden only after its animation has played, or the opening would not be
        // seen.
        await Lock.PlayOnce("open");
        Lock.Node.SetActive(false);
    }

    private void PurchaseClicked()
    {
        if (!_isLocked)
            _trail.Take(this);
        else
        {
            AnimationLoop.Refuse(Lock.Node);
            ShopHandler.Warn(PurchaseButton.Node, "key_endlessfortune_warning");
        }
    }

    /// <summary>A box of the board tells what it will give.</summary>
    private static RewardEntry WithContents(RewardEntry prize)
    {
        // Anything that is not a chest spawner, and any backup chest, is returned unchanged.
        if (
            CurrentGame.MainBoard.GetBoardItemData(prize.Id, prize.Level, skipWarning: true)
            is not BoardItemChestSpawner { IsBackupChest: false } box
        )
            return prize;
        // Equal gifts are merged into one entry with a count: two of one item and one of another
        // give two entries, with quantities 2 and 1.
        var gifts = box.GetSpawnedItems()!.Select(gift => gift.itemData).OfType<BoardItemData>().CountBy(gift => gift);
        return prize with { Caption = "", Contents = [.. gifts.Select(kind => RewardEntry.Item(kind.Key.SetID, kind.Key.Level, kind.Value))] };
    }

    /// <summary>A chest keeps to itself what is in it, until it is asked.</summary>
    private void ShowRewards(EndlessTreasureOfferData step)
    {
        _prizes = step.Read();
        foreach (var prize in _prizes)
            Views
                .Create<BaseRewardImage>(RewardTile, Rewards)
                .Show(
                    prize.Kind switch
                    {
                        GameRewardType.RangeBasedChest => prize with
                        {
                            Picture = ChestSpriteList[Math.Clamp(step.ChestSpriteIndex, 1, ChestSpriteList.Count) - 1],
                        },
                        GameRewardType.Item => WithContents(prize),
                        _ => prize,
                    },
                    tellsMore: true
                );
        var width = Rewards.Children.Sum(tile => tile.Size.X);
        // Shrinks a row that is too wide and never enlarges one: tiles of 400 in a space of 300
        // give a factor of 0.75, while tiles of 200 keep their scale.
        Rewards.Scale *= MathF.Min(1, Rewards.Size.X / width);
    }
}
