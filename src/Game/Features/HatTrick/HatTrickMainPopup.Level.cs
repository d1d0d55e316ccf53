namespace RibbonRoom;

// The hats of a level come, fidget and go.
public sealed partial class HatTrickMainPopup
{
    private const float SecondsPerHint = 3,
        ShelfHeight = 104,
        ExtraDelay = 0.4f;

    /// <summary>Of a level with few shelves, so that its hats don't grow too large.</summary>
    private const int LeastShelves = 3;

    /// <summary>The second from the left on the lowest shelf.</summary>
    private const int TutorialLevelHatIndex = 1;

    /// <summary>From the lowest shelf up, each from the left.</summary>
    private List<HatTrickHatContainer> _createdHats = [];

    private bool _isLevelReady;
    private int _idleHatIndex;

    private Node? HatOfTheLesson => _createdHats.Skip(TutorialLevelHatIndex).FirstOrDefault(hat => !hat.IsSelected)?.Node;

    private async Task CreateLevel(bool isOpening)
    {
        Hold();
        _isLevelReady = false;
        BunnyRewards.Node.DestroyChildren();
        var prizes = Trick.LevelPrizes.ShowIn(BunnyRewards.Node);
        if (!isOpening)
            foreach (var (i, prize) in prizes.Index())
            {
                prize.Node.SetScale(0);
                _ = AnimationLoop.Named("PopIn").StartAnim(prize.Node).Delay(i * 0.2f);
            }
        PlaceHats();
        var closed = _createdHats.FindAll(hat => !hat.IsSelected);
        foreach (var (i, hat) in closed.Index())
            hat.HatCreationDelay(Timing.HatBornTimeMaxRange * i / Math.Max(1, closed.Count - 1)).Forget();
        await Async.Delay(Timing.HatBornTimeMaxRange + ExtraDelay, Life);
        _isLevelReady = true;
        Release();
        if (isOpening)
            PickHatIdleAnimation().Forget();
        else
            OfferSticksIfNoneIsLeft();
    }

    private void PlaceHats()
    {
        LevelParent.DestroyChildren();
        _createdHats.Clear();
        var shelves = Trick.Content.ShelvesOf(Trick.GetHatLevel());
        var (room, rows) = (LevelParent.Size, Math.Max(LeastShelves, shelves.Count));
        var cell = new Vector2(room.X / Math.Max(LeastShelves, shelves.Max(shelf => shelf.Count)), room.Y / rows);
        var scale = Math.Min(cell.X / HatTrickHatContainer.Width, (cell.Y - ShelfHeight / 2) / HatTrickHatContainer.Height);
        foreach (var (row, shelf) in shelves.Index())
        {
            var board = Views.Create("HatTrickShelf", LevelParent);
            board.AnchoredPosition = new(0, room.Y / 2 - (row + 1) * cell.Y);
            foreach (var (column, look) in shelf.Index())
            {
                var hat = Views.Create<HatTrickHatContainer>(nameof(HatTrickHatContainer), LevelParent);
                hat.Node.AnchoredPosition = board.AnchoredPosition + new Vector2((column - (shelf.Count - 1) / 2f) * cell.X, 0);
                hat.Node.SetScale(scale);
                hat.Initialize(_createdHats.Count, look, Trick.IsHatSelected(_createdHats.Count), OnHatClicked);
                _createdHats.Add(hat);
            }
        }
        _createdHats = [.. _createdHats.OrderBy(hat => hat.Node.AnchoredPosition.Y)];
    }

    /// <summary>Every few seconds the next hat cannot sit still.</summary>
    private async Task PickHatIdleAnimation()
    {
        while (true)
        {
            if (_isLevelReady && _createdHats.FindAll(hat => !hat.IsSelected) is { Count: > 0 } closed)
                closed[_idleHatIndex++ % closed.Count].PlayHatIdleAnimation();
            await Async.Delay(SecondsPerHint, Life);
        }
    }

    private async Task HatsDisappear()
    {
        var spread = Timing.LevelProceedHatDisappearMaxDuration;
        foreach (var (i, hat) in _createdHats.Index())
            hat.DisappearHat(spread * i / Math.Max(1, _createdHats.Count - 1)).Forget();
        await Async.Delay(spread + Timing.LevelProceedHatDisappearAfterDelay, Life);
    }
}
