/*
 * Divides the bar's width among the tabs, with a larger share for the selected one. One method
 * draws every state from a fractional tab position, so resting and scrolling look consistent. With
 * a scroller, clicks only ask it to move, and its events bring the position back.
 */
namespace Groundwork;

/// <summary>A row of tabs for a view with several pages.</summary>
public sealed class TabBar : Component
{
    public Node selector = null!;
    public List<TabBarItem> buttons = [];
    public PagedScroller? PagedScroller;
    public int startingPage = 2;
    public float selectedButtonWidthFactor = 1.5f;
    public int selectedButtonPaddingTop = -30;

    public void ShowSelectedTab(int selectedPage) => UpdateTabsForScrollPosition(selectedPage);

    public void OnScrolledFractionChanged(float scrolledFraction) => UpdateTabsForScrollPosition(scrolledFraction * (buttons.Count - 1));

    public void OnScrollEnded(int page, PageTransition transition) => ShowSelectedTab(page);

    protected override void OnStart()
    {
        // Without a scroller not even the first layout happens here, so ShowSelectedTab must be
        // called from elsewhere.
        if (PagedScroller is null)
            return;
        foreach (var (page, tab) in buttons.Index())
            tab.Button.Clicked += () => PagedScroller.ScrollToPage(page);
        PagedScroller.ScrolledFractionChanged += OnScrolledFractionChanged;
        PagedScroller.ScrollEnded += OnScrollEnded;
        PagedScroller.startingPage = startingPage;
        ShowSelectedTab(Math.Min(startingPage, buttons.Count - 1));
        PagedScroller.LayOutPages();
    }

    protected override void OnDestroy()
    {
        PagedScroller?.ScrolledFractionChanged -= OnScrolledFractionChanged;
        PagedScroller?.ScrollEnded -= OnScrollEnded;
    }

    /// <param name="position">The index of the selected tab. Between two whole numbers, both tabs are partly selected.</param>
    private void UpdateTabsForScrollPosition(float position)
    {
        // With 5 tabs, a factor of 1.5 and a bar 550 wide, this is 550 / 5.5 = 100, and the
        // selected tab gets 150.
        float unselectedWidth = Node.Size.X / (buttons.Count - 1 + selectedButtonWidthFactor);
        float left = 0;
        for (int i = 0; i < buttons.Count; i++)
        {
            // Falls from 1 at the tab to 0 one tab away. At position 1.5, tabs 1 and 2 are both
            // 125 wide, so the total stays 550.
            float selectedShare = MathF.Max(0, 1 - MathF.Abs(position - i));
            float width = unselectedWidth * Maths.Lerp(1, selectedButtonWidthFactor, selectedShare);
            SetHorizontalPosition(buttons[i].Node, left, width);
            buttons[i].ShowSelectionProgress((int)(selectedButtonPaddingTop * selectedShare), selectedShare);
            left += width;
        }
        // Tabs before the selected one have the unselected width, so at whole positions the
        // selector covers its tab exactly.
        SetHorizontalPosition(selector, unselectedWidth * position, unselectedWidth * selectedButtonWidthFactor);
    }

    private static void SetHorizontalPosition(Node node, float left, float width)
    {
        (node.AnchorMin, node.AnchorMax) = (Vector2.Zero, Vector2.UnitY);
        node.SetOffsets(new(left, 0), new(left + width, 0));
    }
}

/// <summary>A tab with an icon and a title.</summary>
public sealed class TabBarItem : Component
{
    public Button Button = null!;
    public Node icon = null!;
    public Label title = null!;

    public void ShowSelectionProgress(int paddingTop, float selectionProgress)
    {
        // The sign is flipped: a padding of -30 gives y = 30.
        icon.AnchoredPosition = new(0, -paddingTop);
        title.Alpha = selectionProgress;
        title.Node.SetScale(selectionProgress);
    }
}
