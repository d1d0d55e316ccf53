/*
 * Sets the level text and the difficulty look of the play button, and opens the gameplay screen on
 * a click. The two Show methods don't call each other, so a change of level needs both.
 */
namespace RibbonRoom;

/// <summary>The button that opens the board. Before a hard level it has another color and a label.</summary>
public class PlayButtonView : Component
{
    public Node ButtonParent = null!;
    public Button PlayButton = null!;
    public Picture PlayIcon = null!;
    public Label PlayerLevelText = null!;
    public Node HardLevelLabel = null!,
        SuperHardLevelLabel = null!;

    public Node ButtonNode => PlayButton.Node;

    public void ShowPlayerLevel(int level) => PlayerLevelText.Text = $"{LocalizedTexts.Get("key_level")} {level}";

    /// <summary>
    /// The match is exact and case-sensitive. Null or an unknown value hides both labels and brings
    /// back the gold look, which also resets the button after a hard level.
    /// </summary>
    public void ShowDifficultyOfPlayerLevel(string? levelDifficulty)
    {
        HardLevelLabel.SetActive(levelDifficulty == "hard");
        SuperHardLevelLabel.SetActive(levelDifficulty == "superhard");
        var (buttonSprite, iconSprite, outlineColor) = levelDifficulty switch
        {
            "hard" => ("button-violet", "play-violet", "#2E1470"),
            "superhard" => ("button-crimson", "play-crimson", "#4C0424"),
            _ => ("button-gold", "play", "#8F4A12"),
        };
        // The button's own node must carry a Picture; without one this line throws and the colors
        // below aren't set.
        PlayButton.Node.GetComponent<Picture>()!.Sprite = Sprite.Get(buttonSprite);
        PlayerLevelText.Outline = Color.Parse(outlineColor);
        PlayIcon.Sprite = Sprite.Get(iconSprite);
    }

    protected override void OnCreate() => PlayButton.Clicked += OnPlayClicked;

    private static void OnPlayClicked()
    {
        SoundEffects.PlaySoundOfButtonPress();
        BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
    }
}
