namespace VevazAzovaz.Screens;

/// <summary>The home screen's way to the board; a plate above it names a hard level.</summary>
public class PlayButtonView : Component
{
    public Node PlayButtonHolder = null!;
    public Button PlayButton = null!;
    public Label ButtonText = null!;
    public Node HardLevelLabel = null!,
        SuperHardLevelLabel = null!;

    public Node PlayButtonRectTransform => PlayButton.Node;

    public void SetButtonText(int level) => ButtonText.Text = $"{Texts.Get("key_level")} {level}";

    public void ShowLevelType(string? levelType)
    {
        HardLevelLabel.SetActive(levelType == "hard");
        SuperHardLevelLabel.SetActive(levelType == "superhard");
    }

    protected override void OnCreate() => PlayButton.Clicked += PlayButtonClick;

    private static void PlayButtonClick()
    {
        SoundHapticRaiser.RaiseButtonPress();
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen(true, false, false);
        EventBus<MetaEvent.PlayButtonClicked>.Raise(new());
    }
}
