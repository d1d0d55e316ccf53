/*
 * Takes a level from empty shelves to playable hats, and later clears them away in a staggered
 * exit. CreateLevel blocks input and resets _isLevelReady, rebuilds the prizes and hats, and
 * releases both only after the arrivals have had their time. The idle loop runs beside this from
 * the first opening on, and skips its turn while the level isn't ready or has no closed hat.
 */
namespace RibbonRoom;

// The hats of a level come, fidget and go.
public sealed partial class HatTrickMainPopup
{
    private const float SecondsBetweenIdleAnimations = 3,
        ShelfHeight = 104,
        LevelReadyDelaySeconds = 0.4f;

    /// <summary>Of a level with few shelves, so that its hats don't grow too large.</summary>
    private const int MinShelfCount = 3;

    /// <summary>The second from the left on the lowest shelf.</summary>
    private const int TutorialHatIndex = 1;

    /// <summary>From the lowest shelf up, each from the left.</summary>
    private List<HatTrickHatView> _hats = [];

    private bool _isLevelReady;
    private int _idleHatIndex;

    /// <summary>
    /// Skips the first hat in any case, then takes the first closed one, or null if there is none.
    /// </summary>
    private Node? TutorialHat => _hats.Skip(TutorialHatIndex).FirstOrDefault(hat => !hat.IsOpened)?.Node;

    private async Task CreateLevel(bool isOpening)
    {
        BlockInput();
        _isLevelReady = false;
        BunnyRewards.Node.DestroyChildren();
        var prizes = HatTrickHandler.LevelRewards.CreateRewardViews(BunnyRewards.Node);
        // Prizes pop in one after another, 0.2 seconds apart, only when a new level follows inside
        // the open popup.
        if (!isOpening)
            foreach (var (i, prize) in prizes.Index())
            {
                prize.Node.SetScale(0);
                _ = AnimationLoop.Named("PopIn").StartAnimation(prize.Node).SetDelay(i * 0.2f);
            }
        CreateHats();
        var closed = _hats.FindAll(hat => !hat.IsOpened);
        foreach (var (i, hat) in closed.Index())
            hat.PlayArrival(Timing.HatBornTimeMaxRange * i / Math.Max(1, closed.Count - 1)).FireAndForget();
        // The last hat starts at the end of the range, so the extra 0.4 seconds leave time for its
        // arrival.
        await Async.Delay(Timing.HatBornTimeMaxRange + LevelReadyDelaySeconds, DestroyToken);
        _isLevelReady = true;
        UnblockInput();
        if (isOpening)
            PlayHatIdleAnimations().FireAndForget();
        else
            OfferSticksIfNoneIsLeft();
    }

    private void CreateHats()
    {
        ShelvesParent.DestroyChildren();
        _hats.Clear();
        var shelves = HatTrickHandler.Content.GetShelves(HatTrickHandler.GetCurrentLevel());
        var (room, rows) = (ShelvesParent.Size, Math.Max(MinShelfCount, shelves.Count));
        // Small levels are laid out as if they had three rows and columns: two shelves with two
        // and four hats give cells of a quarter of the width and a third of the height.
        var cell = new Vector2(room.X / Math.Max(MinShelfCount, shelves.Max(shelf => shelf.Count)), room.Y / rows);
        // Half the shelf's height, 52, is taken off the cell before the hat is fitted, and the
        // smaller ratio wins so that it fits both ways.
        var scale = Math.Min(cell.X / HatTrickHatView.DrawnWidth, (cell.Y - ShelfHeight / 2) / HatTrickHatView.DrawnHeight);
        foreach (var (row, shelf) in shelves.Index())
        {
            var board = Views.Create("HatTrickShelf", ShelvesParent);
            board.AnchoredPosition = new(0, room.Y / 2 - (row + 1) * cell.Y);
            foreach (var (column, look) in shelf.Index())
            {
                var hat = Views.Create<HatTrickHatView>(nameof(HatTrickHatView), ShelvesParent);
                hat.Node.AnchoredPosition = board.AnchoredPosition + new Vector2((column - (shelf.Count - 1) / 2f) * cell.X, 0);
                hat.Node.SetScale(scale);
                // The count before the hat is added serves as its index, so the saved opened hats
                // match only if shelves and hats are created in the same order each time.
                hat.Initialize(_hats.Count, look, HatTrickHandler.IsHatOpened(_hats.Count), OnHatClicked);
                _hats.Add(hat);
            }
        }
        // Sorting comes after the indexes are given out, so it changes the order of the list but
        // not the index of a hat.
        _hats = [.. _hats.OrderBy(hat => hat.Node.AnchoredPosition.Y)];
    }

    /// <summary>Every few seconds the next hat cannot sit still.</summary>
    private async Task PlayHatIdleAnimations()
    {
        while (true)
        {
            // The closed hats are collected anew at each turn, since some may have been opened
            // during the wait, and the remainder keeps the growing counter within the shorter
            // list.
            if (_isLevelReady && _hats.FindAll(hat => !hat.IsOpened) is { Count: > 0 } closed)
                closed[_idleHatIndex++ % closed.Count].PlayHatIdleAnimation();
            await Async.Delay(SecondsBetweenIdleAnimations, DestroyToken);
        }
    }

    private async Task PlayHatsDisappearance()
    {
        var spread = Timing.LevelProceedHatDisappearMaxDuration;
        // With three hats the exits start at 0, half and all of the spread; a lone hat divides by
        // 1 and starts at once.
        foreach (var (i, hat) in _hats.Index())
            hat.PlayDisappearance(spread * i / Math.Max(1, _hats.Count - 1)).FireAndForget();
        await Async.Delay(spread + Timing.LevelProceedHatDisappearAfterDelay, DestroyToken);
    }
}
