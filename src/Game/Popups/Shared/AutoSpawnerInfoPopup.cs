namespace RibbonRoom;

/// <summary>Explains a spawner that gives items without being tapped.</summary>
public sealed class AutoSpawnerInfoPopup : BasePopup
{
    public Picture SpawnerImage = null!;
    public Label DescriptionText = null!;

    /// <summary>The spawner whose details are shown, or null in the tutorial.</summary>
    private BoardItemData? _spawner;

    /// <summary>Opens this popup as a tutorial when the player gets the first camera item, which is an automatic spawner.</summary>
    public static async Task OpenTutorialAfterDelay()
    {
        using (InputBlocker.Block())
            await Async.Delay(0.5f, PopupManager.PopupStack.DestroyToken);
        if (
            CurrentGame.ShownBoard is not { } board
            || !CurrentGame.IsBoardShown
            || CurrentGame.Player!.IsTutorialStepCompleted(TutorialStepId.AutoSpawner)
        )
            return;
        CurrentGame.Player.CompleteTutorialStep(TutorialStepId.AutoSpawner);
        var set = board.BoardData.GetItemSet(ItemSetIDs.Camera)!;
        PopupManager.Open<AutoSpawnerInfoPopup>(popup => popup.InitializeAsTutorial(set));
    }

    public void Initialize(BoardItemData spawner)
    {
        var setData = CurrentGame.ShownBoardData.GetItemSet(spawner.SetID)!;
        _spawner = spawner;
        ShowSpawner(setData, Localizer.Instance.GetItemSetName(spawner));
    }

    public void InitializeAsTutorial(BoardItemSetData itemSet) => ShowSpawner(itemSet, Localizer.GetText("key_autospawnertutorial_title"));

    public override string GetNameForAnalytics() =>
        _spawner is null ? "autospawner_tutorial" : $"item_details_{_spawner.SetID}_{_spawner.Level}";

    private void ShowSpawner(BoardItemSetData itemSet, string title)
    {
        TitleText?.Text = title;
        SpawnerImage.Sprite = itemSet.TutorialImage ?? (_spawner ?? itemSet.Items[^1]).Image;
        DescriptionText.Text = Localizer.GetText($"key_autospawner_description_{itemSet.SetID}");
    }
}
