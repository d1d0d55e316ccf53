namespace RibbonRoom;

/// <summary>Explains a spawner that works by itself.</summary>
public sealed class AutoSpawnerDetailsPopup : BasePopup
{
    public Picture TutorialImage = null!;
    public Label DescriptionText = null!;

    /// <summary>The item that was asked about; none in the tutorial form.</summary>
    private BoardItemData? _item;

    /// <summary>Explains the camera, which gives without being tapped, once she has one on the board.</summary>
    public static async Task Teach()
    {
        using (ScreenInput.Hold())
            await Async.Delay(0.5f, PopupManager.Service.Life);
        if (CurrentGame.ShownBoard is not { } board || !CurrentGame.IsBoardShown || CurrentGame.Player!.IsTutorialStepCompleted(TutorialIndex.AutoSpawner))
            return;
        CurrentGame.Player.AddToCompletedTutorials(TutorialIndex.AutoSpawner);
        var set = board.BoardData.GetExactItemSet(ItemSetIDs.Camera)!;
        PopupManager.Open<AutoSpawnerDetailsPopup>(popup => popup.InitializeWithTutorial(set));
    }

    public void Initialize(BoardItemData item)
    {
        var setData = CurrentGame.ShownBoardData.GetExactItemSet(item.SetID)!;
        _item = item;
        Show(setData, Localizer.Instance.GetLocalizedBoardItemSetSting(item));
    }

    public void InitializeWithTutorial(BoardItemSetData setData) => Show(setData, Localizer.Text("key_autospawnertutorial_title"));

    public override string GetName() => _item is null ? "autospawner_tutorial" : $"item_details_{_item.SetID}_{_item.Level}";

    private void Show(BoardItemSetData setData, string title)
    {
        TitleText?.Text = title;
        TutorialImage.Sprite = setData.TutorialImage ?? (_item ?? setData.Items[^1]).Image;
        DescriptionText.Text = Localizer.Text($"key_autospawner_description_{setData.SetID}");
    }
}
