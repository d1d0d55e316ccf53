namespace Engine;

/// <summary>Fades a node with all its descendants, or disables their input.</summary>
public sealed class Group : Component
{
    public float Alpha { get; set; } = 1;

    /// <summary>If false, buttons still block the pointer but do nothing.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>If false, the pointer ignores these nodes and reaches the nodes behind them.</summary>
    public bool BlocksPointer { get; set; } = true;

    public Tween Fade(float to, float seconds) => Tween.AnimateValue(() => Alpha, alpha => Alpha = alpha, to, seconds, Node, this);
}
