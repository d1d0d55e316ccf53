namespace RibbonRoom;

public sealed partial class InventoryPopup
{
    public Node TabButtonsParent = null!,
        SpawnerInventoryDescription = null!,
        SpawnerTabLock = null!;
    public Button RegularInventoryButton = null!,
        SpawnerInventoryButton = null!,
        SpawnerInventoryInfoButton = null!;
    public Sprite TabActiveSprite = null!,
        TabInactiveSprite = null!;
    public Vector2 RegularCell,
        SpawnerCell;

    private bool _spawnerTabActive;
    private int _spawnerTabUnlockLevel;

    public void SetRegularInventoryTab()
    {
        if (!_spawnerTabActive)
            return;
        ShowShelf(false);
        SendShowEvent();
    }

    public void SetSpawnerTab()
    {
        if (SpawnerTabLock.Active)
        {
            _board.WarningTextFactory.ThrowWithOptions(
                SpawnerInventoryButton.Node.WorldPosition - new Vector2(0, 0.15f),
                Localizer.Text("key_unlocksatlevel", _spawnerTabUnlockLevel),
                WarningText.Options.BigOption
            );
        }
        else if (!_spawnerTabActive)
        {
            ShowShelf(true);
            TutorialController.GetTutorialStep(TutorialIndex.ArchiveInfo)?.Take(SpawnerInventoryInfoButton.Node);
            Lessons.Finish(TutorialIndex.ArchiveTab);
            SendShowEvent();
        }
    }

    public void SpawnerInventoryInfoClicked()
    {
        Lessons.Finish(TutorialIndex.ArchiveInfo);
        PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize());
    }

    private void InitializeTabs()
    {
        var links = CurrentGame.Chains.GetPossibleArchiveLinks();
        TabButtonsParent.SetActive(!_board.IsEventBoard && CurrentGame.Chains.IsInventoryLogicActive() && links.Count > 0);
        if (!TabButtonsParent.Active)
            return;
        _spawnerTabUnlockLevel = links.Min(link => link.ArchiveLevel);
        SpawnerTabLock.SetActive(_board.BoardEntity.User.Level < _spawnerTabUnlockLevel);
        if (TutorialController.LastActiveTutorial?.Index == TutorialIndex.OpenBagForArchive)
            StartShelfLesson().Forget();
    }

    private async Task StartShelfLesson()
    {
        await WaitUntilOpeningAnimationFinished();
        Lessons.Start(TutorialIndex.ArchiveTab, SpawnerInventoryButton.Node);
    }

    private void ShowShelf(bool isShown)
    {
        _spawnerTabActive = isShown;
        (CellsParent.Cell, CellsParent.Columns) = isShown ? (SpawnerCell, Columns - 1) : (RegularCell, Columns);
        SpawnerInventoryDescription.SetActive(isShown);
        SetTabButton(RegularInventoryButton, !isShown);
        SetTabButton(SpawnerInventoryButton, isShown);
        RefreshLayout();
        ScrollArea.StopMovement();
        ScrollArea.Offset = Vector2.Zero;
    }

    private void SetTabButton(Button tab, bool active)
    {
        tab.Node.Get<Picture>()!.Sprite = active ? TabActiveSprite : TabInactiveSprite;
        tab.Content!.ScaleTo(active ? 1.15f : 1, 0.2f).With(Ease.OutBack);
    }

    private void RefreshSpawnerLayout()
    {
        var chains = CurrentGame.Chains;
        foreach (var (index, link) in chains.GetAllLinksOrderedByArchiveLevel().Index())
        {
            var stored = _inventory.SpawnerItems?.Find(entry => entry.LinkID == link.LinkID)?.ItemEntity;
            var isKnown = link.LinkIndex == 0 || _board.BoardEntity.User.Level >= link.UnlockLevel;
            var hasSuccessor = chains.GetItemLink(new(link.ChainIndex, link.LinkIndex + 1)) != null;
            if (stored == null && !(isKnown && hasSuccessor))
                continue;
            if (CurrentGame.MainBoard.GetBoardItemSetItems(link.SpawnerSetId) is [.., var top])
                ShowCell(index).InitializeSpawner(stored, top, link, index);
        }
    }
}
