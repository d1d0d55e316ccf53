/*
 * Fills two labels with the handler's end texts, shows the node, fades it in and starts confetti;
 * closing is left to the popup that contains this node.
 */
namespace RibbonRoom;

/// <summary>Names the culprit. There is only one.</summary>
public sealed class GuessWhoEndScreenController : Component
{
    public Group Group = null!;
    public Label EndHeaderText = null!;
    public Label EndText = null!;

    public void OpenScreen(RecurringEventHandlerBase handler)
    {
        (EndHeaderText.Text, EndText.Text) = (handler.Text("key_end_screen_info_header"), handler.Text("key_end_screen_info"));
        Node.SetActive(true);
        // Starting from transparent makes each opening fade in again.
        Group.Alpha = 0;
        Group.Fade(1, 0.6f).With(Ease.OutCubic);
        Effects.Play("ConfettiRain", Node.WorldPosition, Node);
    }

    public void OnCloseButtonClicked() => Node.GetInParents<BasePopup>()!.ClosePopupClick();
}
