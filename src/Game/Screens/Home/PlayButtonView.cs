namespace RibbonRoom;

/// <summary>The home screen's way to the board. Before a hard level it changes its colour, and a plate above it names the level.</summary>
public class PlayButtonView : Component
{
    public Node PlayButtonHolder = null!;
    public Button PlayButton = null!;
    public Picture PlaySign = null!;
    public Label ButtonText = null!;
    public Node HardLevelLabel = null!,
        SuperHardLevelLabel = null!;

    public Node PlayButtonRectTransform => PlayButton.Node;

    public void SetButtonText(int level) => ButtonText.Text = $"{LocalizedTexts.Get("key_level")} {level}";

    public void ShowLevelType(string? levelType)
    {
        HardLevelLabel.SetActive(levelType == "hard");
        SuperHardLevelLabel.SetActive(levelType == "superhard");
        var (back, sign, rim) = levelType switch
        {
            "hard" => ("button-violet", "play-violet", "#2E1470"),
            "superhard" => ("button-crimson", "play-crimson", "#4C0424"),
            _ => ("button-gold", "play", "#8F4A12"),
        };
        PlayButton.Node.Get<Picture>()!.Sprite = Sprite.Get(back);
        ButtonText.Outline = Color.Parse(rim);
        PlaySign.Sprite = Sprite.Get(sign);
    }

    protected override void OnCreate() => PlayButton.Clicked += PlayButtonClick;

    private static void PlayButtonClick()
    {
        SoundRaiser.RaiseButtonPress();
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
    }
}
