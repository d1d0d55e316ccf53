namespace RibbonRoom;

public sealed class LuckyTapsIcon : BaseHomeIcon
{
    public Label TapsUntilGemText = null!; // the label with this id in the view

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<LuckyTapsPopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame() => TapsUntilGemText.Text = $"{LuckyTapsHandler.TapsUntilGem}";
}
