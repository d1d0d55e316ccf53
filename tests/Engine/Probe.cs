/*
 * Gives the engine tests their common ground: an engine per test, and components that write each
 * notice they receive into one list as a short word. A test hangs a Probe or DragProbe on a node,
 * drives Bench and then asks Count how often a word was heard. The words are plain strings, so
 * test and probe must spell them alike.
 */
namespace Tests.EngineTests;

/// <summary>Writes down all that the engine tells it.</summary>
public class Probe : Component, IClickHandler, IDeselectHandler, ITriggerListener
{
    public List<string> Heard { get; set; } = [];
    public Action? EachFrame { get; set; }
    public Action? LateInEachFrame { get; set; }

    /// <summary>
    /// The size serves as both width and height, and the position is relative to the parent.
    /// </summary>
    public static Probe At(float x, float y, float size = 200, Node? parent = null) =>
        new Node("Probe", parent) { Position = new Vector2(x, y), Size = new Vector2(size) }.AddComponent<Probe>();

    public static Node NewScreen() => new Node("Screen").AddComponent<ScreenSpace>().Node;

    /// <summary>
    /// Compares the whole text, so a misspelt word gives 0 and not an error.
    /// </summary>
    public int Count(string notice) => Heard.Count(heard => heard == notice);

    public void OnClick(PointerEvent pointer) => Heard.Add("click");

    public void OnDeselect(Node? hit) => Heard.Add($"deselect {hit?.Name}");

    public void OnTriggerEnter(OverlapTrigger other) => Heard.Add("enter");

    public void OnTriggerExit(OverlapTrigger other) => Heard.Add("exit");

    protected override void OnCreate() => Heard.Add("create");

    protected override void OnStart() => Heard.Add("start");

    protected override void OnDestroy() => Heard.Add("destroy");

    protected override void FixedUpdate() => Heard.Add("fixed");

    protected override void LateUpdate()
    {
        Heard.Add("late");
        LateInEachFrame?.Invoke();
    }

    /// <summary>
    /// The notice is written first, so a callback already finds this frame counted.
    /// </summary>
    protected override void Update()
    {
        Heard.Add("update");
        EachFrame?.Invoke();
    }
}

public sealed class DragProbe : Probe, IDragHandler
{
    public void OnBeginDrag(PointerEvent pointer) => Heard.Add("begin");

    public void OnDrag(PointerEvent pointer) => Heard.Add("drag");

    public void OnEndDrag(PointerEvent pointer) => Heard.Add("end");
}

/// <summary>A test on an empty engine.</summary>
public abstract class EngineTest : IDisposable
{
    /// <summary>
    /// Read once and then fixed; a later change of the screen's size does not move it.
    /// </summary>
    protected static readonly Vector2 Middle = Screen.Size / 2;

    protected HeadlessEngine Bench { get; } = new();

    public virtual void Dispose()
    {
        Bench.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static void AssertNear(Vector2 expected, Vector2 actual, float within = 0.01f) =>
        Assert.True(Vector2.Distance(expected, actual) <= within, $"{actual} is not {expected}");
}
