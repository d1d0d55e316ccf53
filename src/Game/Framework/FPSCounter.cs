/*
 * Averages the frame rate over windows of slightly more than a quarter of a second, by dividing
 * the frames counted in Update by the real time they took. While the label's node is inactive
 * nothing is counted, and each update only asks whether to switch it on.
 */
namespace Tavrel;

/// <summary>Shows testers the frame rate; for players it stays hidden and idle.</summary>
public sealed class FPSCounter : Component
{
    private const float WindowSeconds = 0.25f;

    public Label FpsText = null!;

    private int _frameCount;
    private float _measured;

    protected override void Update()
    {
        if (!FpsText.Node.Active)
        {
            if (!VeskClient.IsTester())
                return;
            FpsText.Node.SetActive(true);
            LogManager.LogAll("FPSCounter active: True");
        }

        _frameCount++;
        _measured += Time.RealDelta;
        // Fifteen frames in 0.26 seconds, for example, show as 57.7.
        if (_measured <= WindowSeconds)
            return;
        FpsText.Text = $"{_frameCount / _measured:0.0}";
        (_frameCount, _measured) = (0, 0);
    }
}
