namespace RibbonRoom;

public sealed class LockedShopSection : Component
{
    public Label TitleText = null!,
        UnlockLevelText = null!,
        TeaserText = null!;
    public Picture Image = null!;

    public void Initialize(string titleKey, string imageName, int unlockLevel)
    {
        TitleText.Text = Localizer.GetText(titleKey);
        TeaserText.Text = Localizer.GetText($"{titleKey}_teaser");
        UnlockLevelText.Text = Localizer.GetText("key_shop_opens_at", unlockLevel);
        Image.Sprite = Sprite.Get(imageName);
    }
}
