namespace Tidewarden.UnitTests;

public sealed class SelectAllTests : WorldTest
{
    private readonly SelectAllMainToggle _all;
    private readonly SelectAllSubToggle[] _rows;

    public SelectAllTests()
    {
        _all = new Node("All").Add<Toggle>().Node.Add<SelectAllMainToggle>();
        _rows = [.. Enumerable.Range(0, 3).Select(_ => new Node("Row").Add<Image>().Node.Add<SelectAllSubToggle>())];
        _all.SetLength(3);
        foreach ((int index, SelectAllSubToggle row) in _rows.Index()) row.Init(index, _all);
    }

    /// <summary>A digit taps that row, "+" and "-" set the switch.</summary>
    [Theory]
    [InlineData("01", "xx.", false)]
    [InlineData("012", "xxx", true)]
    [InlineData("+1", "x.x", false)]
    [InlineData("+1+", "xxx", true)]
    [InlineData("012-", "...", false)]
    [InlineData("0-", "x..", false)]
    public void Rows_and_switch_follow_each_other(string steps, string ticks, bool isOn)
    {
        foreach (char step in steps)
        {
            if (char.IsDigit(step)) _rows[step - '0'].ChangeSelect();
            else _all.SetSelect(step == '+');
        }

        Assert.Equal((ticks, isOn), (string.Concat(_rows.Select(row => row.Node.Require<Image>().Enabled ? 'x' : '.')), _all.IsSelectAll()));
        Assert.Equal(ticks.Select(tick => tick == 'x'), Enumerable.Range(0, 3).Select(_all.IsSelect));
    }

    [Fact]
    public void Ticking_a_new_row_while_the_switch_is_on_does_not_swallow_its_next_change()
    {
        _all.SetSelect(true);
        _all.SetLength(4);
        _rows[0].Init(3, _all);
        Assert.False(_rows[0].IsSelect);
        _rows[0].ChangeSelect();
        _all.SetSelect(false);
        Assert.Equal((false, false), (_all.IsSelectAny(), _rows[0].IsSelect));
    }

    [Fact]
    public void An_empty_list_hides_the_switch_and_has_nothing_to_tick()
    {
        _all.SetLength(0);
        _all.SetSelect(true);
        Assert.Equal((false, false), (_all.Node.Active, _all.IsSelectAny()));
        _all.SetLength(3);
        Assert.True(_all.Node.Active);
    }
}
