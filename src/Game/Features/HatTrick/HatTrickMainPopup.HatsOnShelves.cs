/*
 * Builds the hats anew for each level and runs their arrival, idle and leaving animations.
 * ShowCurrentLevel sets the order: it blocks input, creates rewards and hats, waits for the
 * arrivals, and only then allows opening. The idle loop is started once, when the popup opens, and
 * reads _hats afresh at each turn, so it carries on with the hats of later levels.
 */
namespace RibbonRoom;

// Creates the hats of a level, and animates them.
public sealed partial class HatTrickMainPopup
{
    private const float SecondsBetweenHatIdleAnimations = 3,
        HatShelfHeight = 104,
        HatArrivalAnimationSeconds = 0.4f;

    /// <summary>
    /// Hats are sized as if the level had at least this many shelves, and this many hats on each. Otherwise they would be too large in
    /// small levels.
    /// </summary>
    private const int MinRowsAndColumnsOfHatGrid = 3;

    /// <summary>The index of the hat that the tutorial points at: the second from the left on the lowest shelf.</summary>
    private const int TutorialHatIndex = 1;

    /// <summary>The hats from the lowest shelf up, and from left to right.</summary>
    private List<HatTrickHatView> _hats = [];

    /// <summary>
    /// False while a level is being built, which keeps the idle loop from playing IDLE over an
    /// arrival.
    /// </summary>
    private bool _canOpenHats;
    private int _nextAnimatedHatIndex;

    /// <summary>
    /// If the second hat is already opened, the next closed one in the list is taken. The first hat
    /// is never chosen, and the result is null when no later hat is closed.
    /// </summary>
    private Node? TutorialHat => _hats.Skip(TutorialHatIndex).FirstOrDefault(hat => !hat.IsOpened)?.Node;

    private async Task ShowCurrentLevel(bool isPopupOpening)
    {
        PreventHatOpening();
        RewardsForFindingBunnyLayout.Node.DestroyChildren();
        var rewardViews = HatTrickHandler.CurrentEventLevelRewards.CreateRewardViews(RewardsForFindingBunnyLayout.Node);
        if (!isPopupOpening)
            PlayRewardsEntranceAnimation(rewardViews);
        CreateHats();
        await PlayHatsArrivalAnimation();
        AllowHatOpening();
        // The idle loop has no exit of its own, so starting it again for each level would let
        // several loops run at once.
        if (isPopupOpening)
            KeepPlayingHatIdleAnimations().FireAndForget();
        else
            OfferSticksIfNoneLeft();
    }

    private void PreventHatOpening()
    {
        BlockInput();
        _canOpenHats = false;
    }

    private void AllowHatOpening()
    {
        _canOpenHats = true;
        UnblockInput();
    }

    private async Task PlayHatsArrivalAnimation()
    {
        // Opened hats are left out, because their figure must stay hidden and only their stand
        // shows.
        var closedHats = _hats.FindAll(hat => !hat.IsOpened);
        foreach (var (i, hat) in closedHats.Index())
        {
            // Spreads the starts evenly over the range: five hats start at 0, 1/4, 1/2, 3/4 and
            // all of it. Math.Max prevents a division by zero when a single hat is left.
            var arrivalDelay = AnimationTiming.HatBornTimeMaxRange * i / Math.Max(1, closedHats.Count - 1);
            hat.PlayArrivalAnimation(arrivalDelay).FireAndForget();
        }
        await Async.Delay(AnimationTiming.HatBornTimeMaxRange + HatArrivalAnimationSeconds, DestroyToken);
    }

    private static void PlayRewardsEntranceAnimation(List<RewardView> rewardViews)
    {
        foreach (var (i, view) in rewardViews.Index())
        {
            view.Node.SetScale(0);
            _ = AnimationPreset.GetByName("PopIn").StartAnimation(view.Node).SetDelay(i * 0.2f);
        }
    }

    private void CreateHats()
    {
        ShelvesParent.DestroyChildren();
        // Must be empty before hats are added, because AddHat takes the index of each hat from the
        // count.
        _hats.Clear();
        var shelves = HatTrickHandler.Content.GetHatSkinsByShelf(HatTrickHandler.GetCurrentEventLevel());
        var rowCount = Math.Max(MinRowsAndColumnsOfHatGrid, shelves.Count);
        // Max throws on an empty list, so a level needs at least one shelf.
        var columnCount = Math.Max(MinRowsAndColumnsOfHatGrid, shelves.Max(shelf => shelf.Count));
        var cell = new Vector2(ShelvesParent.Size.X / columnCount, ShelvesParent.Size.Y / rowCount);
        foreach (var (row, shelf) in shelves.Index())
            AddShelfWithHats(row, shelf, cell);
        // Shelves are created from the top down, so the order is turned round here. The sort is
        // stable and keeps left to right within a shelf. HatIndex keeps the creation order, so it
        // can differ from the position in this list.
        var hatsFromLowestShelfUp = _hats.OrderBy(hat => hat.Node.AnchoredPosition.Y);
        _hats = [.. hatsFromLowestShelfUp];
    }

    private void AddShelfWithHats(int row, List<HatTrickHatSkin> hatSkins, Vector2 cellSize)
    {
        var shelfNode = ViewFactory.Create("HatTrickShelf", ShelvesParent);
        // Each shelf lies at the lower edge of its row: with a height of 900 and three rows, at
        // 150, -150 and -450.
        shelfNode.AnchoredPosition = new(0, ShelvesParent.Size.Y / 2 - (row + 1) * cellSize.Y);
        var heightAboveShelf = cellSize.Y - HatShelfHeight / 2;
        // The tighter direction decides. A cell of 240 by 300 allows 240 / 200 = 1.2 in width and
        // 248 / 190 = 1.31 in height, so the scale is 1.2.
        var scale = Math.Min(cellSize.X / HatTrickHatView.HatDrawingWidth, heightAboveShelf / HatTrickHatView.HatDrawingHeight);
        foreach (var (column, skin) in hatSkins.Index())
        {
            // Centers the shelf: three hats get -1, 0 and 1, four get -1.5, -0.5, 0.5 and 1.5.
            var columnsFromCenter = column - (hatSkins.Count - 1) / 2f;
            AddHat(skin, shelfNode.AnchoredPosition + new Vector2(columnsFromCenter * cellSize.X, 0), scale);
        }
    }

    private void AddHat(HatTrickHatSkin skin, Vector2 position, float scale)
    {
        var hat = ViewFactory.Create<HatTrickHatView>(nameof(HatTrickHatView), ShelvesParent);
        hat.Node.AnchoredPosition = position;
        hat.Node.SetScale(scale);
        var hatIndex = _hats.Count;
        hat.Initialize(hatIndex, skin, HatTrickHandler.IsHatOpened(hatIndex), OnHatClicked);
        _hats.Add(hat);
    }

    /// <summary>Lets one hat after the other play its idle animation.</summary>
    private async Task KeepPlayingHatIdleAnimations()
    {
        while (true)
        {
            var closedHats = _hats.FindAll(hat => !hat.IsOpened);
            if (_canOpenHats && closedHats.Count > 0)
            {
                // The counter only grows while the list of closed hats shrinks, so the remainder
                // keeps it in range: 7 with five closed hats gives 2.
                closedHats[_nextAnimatedHatIndex % closedHats.Count].PlayHatIdleAnimation();
                _nextAnimatedHatIndex++;
            }
            await Async.Delay(SecondsBetweenHatIdleAnimations, DestroyToken);
        }
    }

    private async Task PlayHatsDisappearAnimation()
    {
        var spread = AnimationTiming.LevelProceedHatDisappearMaxDuration;
        // Goes through the opened hats too, because their stands have to fade.
        foreach (var (i, hat) in _hats.Index())
            hat.PlayDisappearAnimation(spread * i / Math.Max(1, _hats.Count - 1)).FireAndForget();
        await Async.Delay(spread + AnimationTiming.LevelProceedHatDisappearAfterDelay, DestroyToken);
    }
}
