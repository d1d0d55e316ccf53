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
    public Vector2 RegularCellSize,
        SpawnerCellSize;

    private bool _isSpawnerTabActive;
    private int _spawnerTabUnlockLevel;

    public void OnRegularTabClicked()
    {
        if (!_isSpawnerTabActive)
            return;
        SelectTab(false);
        ReportOpened();
    }

    public void OnSpawnerTabClicked()
    {
        if (SpawnerTabLock.Active)
        {
            _board.WarningTextFactory.ShowWithOptions(
                SpawnerInventoryButton.Node.WorldPosition - new Vector2(0, 0.15f),
                Localizer.GetText("key_unlocksatlevel", _spawnerTabUnlockLevel),
                WarningText.Options.Large
            );
        }
        else if (!_isSpawnerTabActive)
        {
            SelectTab(isSpawnerTab: true);
            TutorialController.FindStep(TutorialStepId.ArchiveInfo)?.SetTarget(SpawnerInventoryInfoButton.Node);
            Tutorials.NotifyStepDone(TutorialStepId.ArchiveTab);
            ReportOpened();
        }
    }

    public void OnSpawnerInfoClicked()
    {
        Tutorials.NotifyStepDone(TutorialStepId.ArchiveInfo);
        PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize());
    }

    private void InitializeTabs()
    {
        var links = CurrentGame.ItemChains.GetArchivableGenerations();
        TabButtonsParent.SetActive(!_board.IsEventBoard && CurrentGame.ItemChains.IsSpawnerShelfEnabled() && links.Count > 0);
        if (!TabButtonsParent.Active)
            return;
        _spawnerTabUnlockLevel = links.Min(link => link.ArchiveLevel);
        SpawnerTabLock.SetActive(_board.PlayerSave.User.Level < _spawnerTabUnlockLevel);
        if (TutorialController.LastOpenedStepConfig?.Index == TutorialStepId.OpenBagForArchive)
            StartSpawnerTabTutorial().FireAndForget();
    }

    private async Task StartSpawnerTabTutorial()
    {
        await WaitUntilOpeningAnimationFinished();
        Tutorials.RequestStep(TutorialStepId.ArchiveTab, SpawnerInventoryButton.Node);
    }

    private void SelectTab(bool isSpawnerTab)
    {
        _isSpawnerTabActive = isSpawnerTab;
        CellsParent.Cell = isSpawnerTab ? SpawnerCellSize : RegularCellSize;
        CellsParent.Columns = isSpawnerTab ? ColumnCount - 1 : ColumnCount;
        SpawnerInventoryDescription.SetActive(isSpawnerTab);
        UpdateTabButton(RegularInventoryButton, !isSpawnerTab);
        UpdateTabButton(SpawnerInventoryButton, isSpawnerTab);
        UpdateCellsOfSelectedTab();
        ScrollArea.StopMovement();
        ScrollArea.ScrollOffset = Vector2.Zero;
    }

    private void UpdateTabButton(Button tab, bool isSelected)
    {
        tab.Node.GetComponent<Picture>()!.Sprite = isSelected ? TabActiveSprite : TabInactiveSprite;
        tab.Content!.ScaleTo(isSelected ? 1.15f : 1, 0.2f).SetEase(Ease.OutBack);
    }

    private void UpdateSpawnerCells()
    {
        var chains = CurrentGame.ItemChains;
        foreach (var (index, link) in chains.GetSpawnerShelfGenerations().Index())
        {
            var storedItem = _inventory.SpawnerItems?.Find(entry => entry.LinkID == link.GenerationId)?.ItemEntity;
            var isUnlocked = link.GenerationIndex == 0 || _board.PlayerSave.User.Level >= link.UnlockLevel;
            var hasSuccessor = chains.GetGeneration(new(link.ChainIndex, link.GenerationIndex + 1)) != null;
            var willBeArchived = isUnlocked && hasSuccessor;
            if (storedItem == null && !willBeArchived)
                continue;
            var spawnerLevels = CurrentGame.MainBoardData.FindItems(link.SpawnerSetId);
            if (spawnerLevels is { Count: > 0 })
                ShowInventoryCell(index).InitializeSpawnerSlot(storedItem, highestLevelSpawner: spawnerLevels[^1], link, index);
        }
    }
}
