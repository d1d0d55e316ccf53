namespace RibbonRoom;

// Shows a completed wall: its chest opens, a clue turns over, and then the next wall or the end screen appears.
public sealed partial class GuessWhoMainPopup
{
    private const float WallSlideDistance = 2400;

    private async Task PlayWallCompletedAnimation(GrantedRewards wallRewards)
    {
        BlockInput();
        var isCaseSolved = Handler.Progress.AreAllStepsCompleted;
        var completedWall = GuessWhoHandler.LastCompletedWallNumber;
        await _wallView.BreakAllTiles();
        _wasWallCompletedInPopup = true;

        await ShowWallRewards(wallRewards, completedWall, isCaseSolved);
        await RevealEvidence(completedWall);
        if (isCaseSolved)
            EndScreen.OpenScreen(Handler);
        else
            await SlideInNextWall();
        UnblockInput();
    }

    /// <summary>
    /// Opens the chest on a screen of its own. Input is not blocked meanwhile, because the player must tap on that screen.
    /// </summary>
    private async Task ShowWallRewards(GrantedRewards wallRewards, int completedWallNumber, bool isCaseSolved)
    {
        var showOptions = new GuessWhoRewardPresentationOptions(() => PrepareNextWall(isCaseSolved))
        {
            ChestArtName = "evidence-chest",
            ChestStartPosition = WallRewardsChestIcon.Node.WorldPosition,
            RibbonColor = RibbonColor.Turquoise,
            RewardsForDisplayOnly =
            [
                .. GuessWhoHandler.GetHammersAmongWallRewards(completedWallNumber),
                RewardEntry.CreateForDisplayOnly(GuessWhoHandler.GetEvidenceSprite(completedWallNumber)),
            ],
        };

        WallRewardsChestIcon.Node.SetActive(false);
        UnblockInput();
        await wallRewards.ShowAndQueueForFlight(showOptions, DestroyToken);
        BlockInput();
        WallRewardsChestIcon.Node.SetActive(true);
    }

    private async Task RevealEvidence(int completedWallNumber)
    {
        await Async.Delay(0.4f, DestroyToken);
        var evidenceCards = EvidenceRow.Node.GetComponentsInChildren<GuessWhoEvidenceCard>();
        await evidenceCards.First(card => card.WallNumber == completedWallNumber).PlayEvidenceFoundAnimation();
    }

    /// <summary>Creates the next wall while the chest with the rewards opens in front of it.</summary>
    private void PrepareNextWall(bool isCaseSolved)
    {
        if (isCaseSolved || IsDestroyed)
            return;
        WallParent.DestroyChildren();
        _wallView = CreateWallView();
        _wallView.Node.AnchoredPosition = new(0, WallSlideDistance);
        UpdateItemsToFind();
        ItemsToFindRow.Node.SetActive(false);
    }

    private async Task SlideInNextWall()
    {
        await _wallView.Node.MoveToAnchoredPosition(Vector2.Zero, 0.7f).SetEase(Ease.OutBack, 0.7f).WaitForEnd(DestroyToken);
        ItemsToFindRow.Node.SetActive(true);
        foreach (var (i, target) in ItemsToFindRow.Node.Children.Index())
        {
            target.SetScale(0);
            _ = AnimationPreset.GetByName("PopIn").StartAnimation(target).SetDelay(i * 0.1f);
        }
        await Async.Delay(0.1f * ItemsToFindRow.Node.ChildCount + 0.2f, DestroyToken);
    }
}
